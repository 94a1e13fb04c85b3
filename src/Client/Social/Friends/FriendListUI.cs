using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Social;

/// <summary>The window with friends, the guild and nearby players. It is also a page of the hero's book.</summary>
[Window("UI/FriendListUI")]
public sealed class FriendListUI : Component
{
    public enum Mode { Friends, Guild, Area }

    const string Offline = "Offline";
    const float WarningTime = 1.7f, FadeTime = 0.3f;

    readonly record struct Entry(string Name, string Label, string Column, int Level, bool IsOnline);

    [Required] public TextLabel titleText = null!, guildName = null!, quantityText = null!, serverHeader = null!, advice = null!;
    [Required] public RowList list = null!;
    [Required] public SceneObject nothing = null!, GoToWarningPopup = null!;
    Action? onCloseRequested;
    List<Entry> entries = [];
    Routine? warningRoutine;
    bool rebuildPending;

    /// <summary>Raised with the name of a player whose row was clicked.</summary>
    public static Signal<(string Name, Mode Mode)> Pressed { get; } = new();
    public static FriendListUI? Instance { get; private set; }
    public Mode CurrentMode { get; private set; }

    public void Setup(Mode mode, Action? onCloseRequested)
    {
        (CurrentMode, this.onCloseRequested) = (mode, onCloseRequested);
        titleText.Text = mode switch { Mode.Guild => "Guild", Mode.Area => "Players", _ => "Friends" };
        serverHeader.Text = mode == Mode.Area ? "Class" : "Server";
        advice.Text = mode == Mode.Guild ? "Type /gc and a name in the chat to found a guild, or let a member of one invite you."
            : "Choose a player, press his portrait at the top, and then \"Add Friend\".";
        Rebuild();
    }

    protected override void OnEnabled()
    {
        Instance = this;
        Hear(FriendsList.FriendsChanged, QueueRebuild);
        Hear(Guild.guildUpdate, QueueRebuild);
        Hear(Area.OnEntityAdded, _ => QueueRebuild());
        Hear(Area.OnEntityRemoved, _ => QueueRebuild());
        Hear(Player.Dressed, _ => QueueRebuild());
        Hear(list.Pressed, PressRow);
    }

    protected override void OnDisabled()
    {
        if (Instance == this) Instance = null;
        GoToWarningPopup.IsActive = false;
    }

    void QueueRebuild() => rebuildPending = true;

    /// <summary>Many players who arrive together cost one refill.</summary>
    protected override void OnLateUpdate()
    {
        if (rebuildPending) Rebuild();
    }

    void Rebuild()
    {
        rebuildPending = false;
        entries = CurrentMode switch
        {
            Mode.Friends => Sort(FriendsList.All.Select(static one => Make(one.Name, one.Server, one.Level))),
            Mode.Guild => Sort(Guild.Mine?.Users.Values.Select(static one => Make(one.userName, one.Server, one.Level)) ?? []),
            _ => [.. Entity.AllPlayers().Where(static one => !string.IsNullOrEmpty(one.Name))
                .Select(static one => new Entry(one.Name!, UIChatActions.DisplayName(one.Name!), one.className ?? "", one.Level, true))
                .OrderBy(static one => one.Name, NameComparer.Default)],
        };
        guildName.Text = CurrentMode == Mode.Guild ? UIChatActions.Censor(Guild.Mine?.Name, false) ?? "" : "";
        guildName.Object.IsActive = guildName.Text != "";
        quantityText.Text = Quantity(entries.Count);
        nothing.IsActive = entries.Count == 0;
        list.Show(entries, Fill, static (a, b) => a.Name == b.Name);
    }

    static Entry Make(string? name, string? server, int level) =>
        new(name ?? "", PlayerNames.Shown(name), server ?? "", level, server != Offline);

    static List<Entry> Sort(IEnumerable<Entry> all) =>
        [.. all.OrderByDescending(static one => one.IsOnline).ThenBy(static one => one.Name, NameComparer.Default)];

    string Quantity(int count)
    {
        if (CurrentMode == Mode.Area && Area.currentArea?.DisplayName is { Length: > 0 } place) return $"{count} in {place}";
        string one = CurrentMode switch { Mode.Friends => "Friend", Mode.Guild => "Member", _ => "Player" };
        return $"{count} {one}{(count == 1 ? "" : "s")}";
    }

    static void Fill(SceneObject row, Entry entry)
    {
        void Write(string part, string text) => row.FindDeep(part)!.Get<TextLabel>()!.Text = text;
        Write("PlayerName", entry.Label);
        Write("ServerText", entry.Column);
        Write("LevelText", entry.Level.ToString());
        (row.FindDeep("OnlineCircle")!.IsActive, row.FindDeep("OfflineCircle")!.IsActive) = (entry.IsOnline, !entry.IsOnline);
    }

    void PressRow(int index)
    {
        if (CurrentMode != Mode.Guild) Pressed.Raise((entries[index].Name, CurrentMode));
        // Who came with keys or a controller is still there after the menu.
        if (!GameInput.LeadsWindows) list.Selected = -1;
    }

    /// <summary>Says that a friend plays on another server, where one cannot go from here.</summary>
    public void ShowGoToWarning()
    {
        warningRoutine?.Stop();
        warningRoutine = Run(Warn());
    }

    IEnumerator<Wait> Warn()
    {
        GoToWarningPopup.IsActive = true;
        var fade = GoToWarningPopup.Get<TweenPlayer>();
        fade?.Restart();
        yield return Wait.Seconds(WarningTime);
        fade?.PlayBackwards();
        yield return Wait.Seconds(FadeTime);
        GoToWarningPopup.IsActive = false;
    }

    [Bindable] public void Close() => onCloseRequested?.Invoke();
}
