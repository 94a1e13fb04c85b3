using Everglow.Audio;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Social;

/// <summary>An invitation to a party. The game goes on behind it, and it waits until the player has left a talk or a window.</summary>
public sealed class UIPartyInvitePopup : Component
{
    /// <summary>While so many are open, only friends can add theirs.</summary>
    const int Most = 5;

    [PerVisit] static readonly List<UIPartyInvitePopup> open = [];

    [Required] public TextLabel messageText = null!;
    /// <summary>All that is seen of it.</summary>
    [Required] public SceneObject panel = null!;
    /// <summary>Keeps presses from the answers for a moment.</summary>
    [Required] public SceneObject fresh = null!;
    /// <summary>A controller's buttons for the two answers.</summary>
    public SceneObject[] keys = [];

    string leader = "";
    int ownerID;
    bool wasHeard;

    public static void Open(string leader, int owner)
    {
        if (open.Exists(popup => popup.ownerID == owner)) return;
        if (open.Count >= Most && FriendsList.getFriend(leader) == null)
        {
            Invitation.Decline(new RequestPartyDecline(owner), wantsPeace: false);
            return;
        }
        if (Landmarks.WindowList is not { } list
            || Library.Load<Template>("UI/PartyInvitePopup")?.Instantiate(list.Transform).Get<UIPartyInvitePopup>() is not { } popup)
            return;
        (popup.leader, popup.ownerID) = (leader, owner);
        popup.messageText.Text = PlayerNames.Plain(leader) + " has invited you to join a party!";
    }

    /// <summary>Whoever has joined a party needs no other one.</summary>
    public static void DestroyAllOpenPopups()
    {
        foreach (var popup in open.ToArray()) popup.Object.Destroy();
    }

    protected override void OnEnabled() => open.Add(this);
    protected override void OnDisabled() => open.Remove(this);

    /// <summary>The newest one lies on top and gets the controller, unless a window or the choice of a skill has it.</summary>
    protected override void OnUpdate()
    {
        if (Invitation.IsUnwanted(leader) && Invitation.IsDeclined(leader, new RequestPartyDecline(ownerID)))
        {
            Object.Destroy();
            return;
        }
        bool isSeen = !Game.currentApop.IsAlive() && !GameWindows.HasButtons && !GameHold.IsScreenTaken;
        if (isSeen && !panel.IsActive) fresh.IsActive = true;          // the last click was meant for the window that has closed
        panel.IsActive = isSeen;
        if (!isSeen) return;
        if (!wasHeard) AudioManager.Play("SFX_Party_Invite");
        wasHeard = true;
        bool hasKeys = open[^1] == this && !fresh.IsActive && InputManager.InputEnabled && !InputManager.ControllerHasSkills;
        foreach (var key in keys) key.IsActive = hasKeys;
    }

    [Bindable]
    public void Accept()
    {
        Invitation.Accept(new RequestPartyAccept(ownerID));
        Object.Destroy();
    }

    [Bindable]
    public void Decline()
    {
        Invitation.Decline(new RequestPartyDecline(ownerID));
        Object.DestroyNow();                    // or it would decline once more in this frame
    }

    [Bindable]
    public void Ignore()
    {
        FriendCommands.Ignore(leader);
        Decline();
    }
}
