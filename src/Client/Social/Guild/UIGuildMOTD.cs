using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>The board of the guild: its message of the day, and the members for those who manage them.</summary>
public sealed class UIGuildMOTD : Component
{
    const string Edit = "Edit MOTD", Save = "Update";

    [Required] public TextLabel guildName = null!, guildMOTD = null!;
    [Required] public TextInput guildMOTDInput = null!;
    [Required] public Button motdBtn = null!;
    [Required] public SceneObject motdCancel = null!;
    [Required] public RowList members = null!;

    bool editMode;
    /// <summary>The message that the field began with.</summary>
    /// <remarks>What the player has typed stays until there is a newer one, also while the board is closed.</remarks>
    [PerVisit] static string? begun;
    [PerVisit] static string typed = "";

    protected override void OnEnabled()
    {
        Hear(Guild.guildUpdate, Refresh);
        guildMOTDInput.SetSilently(typed);
        SetEditMode(false);
        Refresh();
    }

    protected override void OnDisabled() => typed = guildMOTDInput.Text;

    void Refresh()
    {
        var guild = Guild.Mine;
        string motd = UIChatActions.Censor(guild?.MOTD, true) ?? "";
        guildName.Text = guild == null ? "You are in no guild." : UIChatActions.Censor(guild.Name, false) ?? "";
        guildMOTD.Text = motd;
        if (!editMode && begun != (guild?.MOTD ?? ""))
        {
            begun = guild?.MOTD ?? "";
            guildMOTDInput.SetSilently(motd);
        }
        motdBtn.Object.IsActive = guild?.GetRank() >= Guild.Officer;
        var users = guild?.Users.Values.OrderByDescending(static one => one.Rank)
            .ThenBy(static one => one.userName, NameComparer.Default).ToList();
        members.Show(users ?? [], static (row, member) => row.Get<UIGuildListItem>()!.Show(member), static (a, b) => a.ID == b.ID);
    }

    void SetEditMode(bool on)
    {
        editMode = on;
        motdBtn.Text = on ? Save : Edit;
        (guildMOTD.Object.IsActive, guildMOTDInput.Object.IsActive, motdCancel.IsActive) = (!on, on, on);
        if (on) guildMOTDInput.Activate();
    }

    [Bindable]
    public void UpdateBtnClick()
    {
        if (editMode && Guild.Mine is { } guild && guild.GetRank() >= Guild.Officer && guildMOTDInput.Text != guild.MOTD)
        {
            if (!UIChatActions.SendChat(new RequestGuildMOTD(guildMOTDInput.Text))) return;
            guildMOTD.Text = guildMOTDInput.Text;
        }
        SetEditMode(!editMode);
    }

    [Bindable] public void CancelBtnClick() => SetEditMode(false);
}

/// <summary>A member of the guild, with what the player may do about him.</summary>
public sealed class UIGuildListItem : Component
{
    [Required] public TextLabel memberName = null!;
    [Required] public SceneObject PromoteBtn = null!, DemoteBtn = null!, KickBtn = null!;

    int userID;

    static int Own => Guild.Mine?.GetRank() ?? 0;
    int Target => Guild.Mine?.GetRank(userID) ?? 0;
    bool IsMe => userID == Entity.mainPlayer?.ID;

    public void Show(GuildPlayer member)
    {
        (userID, memberName.Text) = (member.ID, PlayerNames.Shown(member.userName));
        bool manages = Own >= Guild.Officer;
        PromoteBtn.IsActive = manages && Target < Guild.Officer;
        DemoteBtn.IsActive = manages && Target is > 0 and <= Guild.Officer;
        // One leaves the guild by one's own row.
        KickBtn.IsActive = IsMe || manages && Target <= Guild.Officer;
    }

    [Bindable]
    public void PromoteClick()
    {
        if (Own >= Guild.Officer && Target < Guild.Officer) Tellum.Instance?.sendRequest(new RequestGuildPromote(userID));
    }

    [Bindable]
    public void DemoteClick()
    {
        if (Own >= Guild.Officer && Target is > 0 and <= Guild.Officer) Tellum.Instance?.sendRequest(new RequestGuildDemote(userID));
    }

    /// <summary>Asks first: nobody comes back without an invitation.</summary>
    [Bindable]
    public void KickClick()
    {
        if (Guild.Mine is not { } guild || !IsMe && (Own < Guild.Officer || Target > Guild.Officer)) return;
        string name = Util.PlainName(UIChatActions.Censor(guild.Name, false) ?? "the guild");
        var (title, question, yes) = !IsMe ? ("Remove Member", $"Remove {memberName.Text} from {name}?", "Remove")
            : guild.Users.Count > 1 ? ("Leave Guild", $"Leave {name}? Only an invitation brings you back.", "Leave")
            : ("Dissolve Guild", $"You are the last member of {name}. If you leave, it is dissolved for good.", "Dissolve");
        int member = userID;
        UIConfirmation.Ask(title, question, yes, () => Tellum.Instance?.sendRequest(new RequestGuildKick(member)), "Cancel");
    }
}
