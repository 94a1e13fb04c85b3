using Everglow.Engine.Text;
using Everglow.Entities;

namespace Everglow.Social;

/// <summary>The other members of the party, beside the world.</summary>
public sealed class UIPartyFrame : Component
{
    [Required] public Transform slotContainer = null!;
    [Required] public Template slotPrefab = null!;

    readonly Dictionary<string, UIPartyMemberSlot> slotsByName = [];

    protected override void OnEnabled()
    {
        Hear(Party.Changed, Refresh);
        Refresh();
    }

    void Refresh()
    {
        foreach (string gone in slotsByName.Keys.Except(Party.MemberNames).ToList())
        {
            slotsByName[gone].Object.Destroy();
            slotsByName.Remove(gone);
        }
        foreach (var member in Party.Others)
        {
            if (!slotsByName.TryGetValue(member.name!, out var row))
                slotsByName[member.name!] = row = slotPrefab.Instantiate(slotContainer).Get<UIPartyMemberSlot>()!;
            row.SetMember(member, member.name == Party.Leader);
        }
    }
}

/// <summary>A member of the party, with health and energy while he is on the same map.</summary>
public sealed class UIPartyMemberSlot : Component
{
    [Required] public TextLabel nameText = null!, hpText = null!, rpText = null!;
    [Required] public SceneObject hpBar = null!, rpBar = null!, helmetIcon = null!, inRangeFrame = null!, outOfRangeFrame = null!;

    PartyMemberData? member;
    (Player? It, int HP, int MostHP, int RP, int MostRP, int Access) shown = (null, -1, -1, -1, -1, -1);

    /// <summary>Raised with the name of a member who was clicked.</summary>
    public static Signal<string> Pressed { get; } = new();

    public void SetMember(PartyMemberData data, bool isLeader)
    {
        member = data;
        nameText.Text = PlayerNames.Shown(data.name);
        helmetIcon.IsActive = isLeader;
        shown.Access = -1;
        Show();
    }

    protected override void OnUpdate() => Show();

    /// <summary>Nothing is written while nothing changes.</summary>
    void Show()
    {
        if (member == null) return;
        var it = Entity.getPlayer(member.name);
        var now = (it, Math.Max(0, it?.HP ?? 0), it?.MaxHP ?? 0, Math.Max(0, it?.RP ?? 0), it?.MaxRP ?? 0,
            it?.AccessLevel ?? member.accessLevel);
        if (now == shown) return;
        shown = now;
        (inRangeFrame.IsActive, outOfRangeFrame.IsActive) = (it != null, it == null);
        nameText.Color = Util.GetAccessLevelColor(shown.Access, false);
        hpText.Text = it == null ? "" : shown.HP.ToString();
        rpText.Text = it == null ? "" : shown.RP.ToString();
        Fill(hpBar, shown.HP, shown.MostHP);
        Fill(rpBar, shown.RP, shown.MostRP);
    }

    static void Fill(SceneObject bar, int value, int most) =>
        bar.Transform.Scale = new(most < 1 ? 0 : Num.Clamp01((float)value / most), 1, 1);

    [Bindable]
    public void Button_SpawnContextMenu()
    {
        if (member?.name is { } name) Pressed.Raise(name);
    }
}
