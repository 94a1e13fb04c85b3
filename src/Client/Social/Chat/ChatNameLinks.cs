using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>Makes the names in the log clickable. An account that chats by quick replies opens these with any click.</summary>
public sealed class ChatNameLinks : Component, IPointerClick, ILinkArea
{
    [Required] public UIChat chat = null!;

    /// <summary>Raised with the name of a player who was clicked.</summary>
    public static Signal<string> Pressed { get; } = new();

    // A name is pressed before the phone's chat opens for writing.
    protected override void OnEnabled() => HearFirst();

    public bool HasLinkAt(Vector2 screen) => UIChat.CannedOnly || chat.NameAt(screen) != null;

    public void OnPointerClick(PointerEvent e)
    {
        if (chat.NameAt(e.Position) is { } name)
        {
            // The keyboard would cover what opens now.
            chat.mobileController?.EndTyping();
            Pressed.Raise(name);
        }
        else if (UIChat.CannedOnly) QuickReplyMenu.Toggle();
        else return;
        e.IsUsed = true;
    }
}
