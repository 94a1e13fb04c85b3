using Everglow.Entities;
using Everglow.Settings;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Hud;

using Lines = List<(string Label, Action Act)>;

// The menus of what can be done with a player or monster.
public sealed partial class HUDCanvas
{
    /// <summary>What was clicked.</summary>
    public enum ContextMenuTypes
    {
        OwnCharacter, LegacyFriendList, TargetPlayer, InventorySort, PartyMemberHead, FriendList, TargetMonster, ChatName, AreaList
    }

    /// <summary>Opens the menu about a player at the pointer.</summary>
    public static void SpawnContextMenu(ContextMenuTypes type, string name)
    {
        var lines = new Lines();
        switch (type)
        {
            case ContextMenuTypes.OwnCharacter when !Party.InParty:
                UIMiniMenu.OpenYourHeroStat();
                return;
            case ContextMenuTypes.OwnCharacter:
            case ContextMenuTypes.AreaList when UIChatActions.IsMe(name):
                lines.Add(("Your Character", UIMiniMenu.OpenYourHeroStat));
                if (Party.InParty)
                    lines.Insert(type == ContextMenuTypes.OwnCharacter ? 0 : 1,
                        ("Leave Party", static () => Send(new RequestPartyLeave())));
                break;
            default:
                AddPlayerLines(lines, type, name);
                break;
        }
        if (type != ContextMenuTypes.PartyMemberHead) lines.Add(("Close", static () => { }));
        PopupMenu.Open(lines);
        // "Leave Party" stands first, and asks nothing.
        if (type == ContextMenuTypes.OwnCharacter && PopupMenu.Current?.Object.Get<UIGamepadNav>() is { } nav)
            nav.SelectButtonOf(nav.buttons[1]?.Object);
    }

    /// <summary>Lets staff edit a monster and its pad.</summary>
    public static Action<Monster> Context_EditNPC { get; set; } = static _ => { };

    /// <summary>Opens the menu about a monster, if there is something to know about it, or to edit.</summary>
    public static void SpawnContextMenu(Monster target)
    {
        var lines = new Lines();
        if (UIEnemyPanel.CanInspect(target)) lines.Add(("Inspect", () => UIEnemyPanel.Open(target)));
        if (CanEditNPC(target)) lines.Add(("Edit NPC", () => Context_EditNPC(target)));
        if (lines.Count > 0) PopupMenu.Open([.. lines, ("Close", static () => { })]);
    }

    static bool CanEditNPC(Monster target) =>
        target.monMapID > 0 && DevMode.IsOn && Entity.mainPlayer?.hasAccess(Access.Staff) == true;

    static void Send(Request request) => Tellum.Instance?.sendRequest(request);

    static void AddPlayerLines(Lines lines, ContextMenuTypes type, string name)
    {
        if (name == "") return;
        var (player, friend) = (Entity.getPlayerByNameString(name), FriendsList.getFriend(name));
        bool isMe = UIChatActions.IsMe(name), isListed = type is ContextMenuTypes.FriendList,
            isMember = type is ContextMenuTypes.PartyMemberHead;
        bool isAway = isListed && "Offline".Equals(friend?.Server, StringComparison.OrdinalIgnoreCase);
        if (!isAway)
        {
            if (player != null && !isMe) lines.Add(("Inspect Player", () => UICharacterCanvas.InspectOtherPlayer(player)));
            lines.Add(("Whisper", () => UIChat.CompleteWhisperTarget(name)));
            if (isMember && Party.IsLeader)
            {
                lines.Add(("Kick", () => Send(new RequestParty("pk", name))));
                lines.Add(("Promote", () => Send(new RequestParty("pp", name))));
            }
            if (isMember) AddFriendLine(lines, name, friend);
            bool isHere = player?.inSameFrame() == true;
            if (isListed || isMember || type is ContextMenuTypes.ChatName or ContextMenuTypes.AreaList && !isHere)
                lines.Add(("GoTo", () => GoTo(name)));
            if (!isListed && !isMember && !isMe) AddFriendLine(lines, name, friend);
            if (!isMember && Party.CanInvite) lines.Add(("Invite to Party", () => Send(new RequestPartyInvite(name))));
            if (isListed || isMember) lines.Add(("Summon", () => Send(new RequestSummonInvite(name))));
        }
        if (isMe) return;
        if (isListed && friend != null) AddFriendLine(lines, name, friend);
        if (!isListed) lines.Add(("Report", () => UIReportPlayerPopup.OpenReportPanel(name)));
        lines.Add(SettingsManager.IsIgnoring(name) ? ("Unignore", () => FriendCommands.Unignore(name))
            : ("Ignore", () => FriendCommands.Ignore(name)));
        if (player != null && type != ContextMenuTypes.ChatName) AddHidingLines(lines, player.Name!);
    }

    static void AddFriendLine(Lines lines, string name, FriendObject? friend) =>
        lines.Add(friend == null ? ("Add Friend", () => Send(new RequestFriendInvite(name)))
            : ("Remove Friend", () => UIConfirmation.Ask("Remove Friend", $"Remove {PlayerNames.Plain(name)} from your friends?", "Remove",
                () => Send(new RequestFriendDelete(friend)), "Cancel")));

    static void GoTo(string name)
    {
        if (Entity.mainPlayer?.canChangeMaps() != true) return;
        if (FriendsList.getFriend(name)?.Server is { Length: > 0 } server && !server.Equals("Offline", StringComparison.OrdinalIgnoreCase)
            && !server.Equals(Game.serverName, StringComparison.OrdinalIgnoreCase))
        {
            FriendListUI.Instance?.ShowGoToWarning();
            return;
        }
        Journey.Begin(new RequestGoToPlayer(name));
        CloseAllWindows(false);
    }

    static void AddHidingLines(Lines lines, string name)
    {
        var data = Entity.myPlayerData;
        if (SettingsManager.ShowOtherCloaks)
        {
            bool hidden = data.IsOtherPlayerCapeHidden(name);
            lines.Add((hidden ? "Show Cape" : "Hide Cape", () => data.SetOtherPlayerCapeVisibility(name, !hidden)));
        }
        if (SettingsManager.ShowOtherPets)
        {
            bool hidden = data.IsOtherPlayerPetHidden(name);
            lines.Add((hidden ? "Show Pet" : "Hide Pet", () => data.SetOtherPlayerPetVisibility(name, !hidden)));
        }
    }
}
