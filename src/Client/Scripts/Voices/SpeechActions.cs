using Everglow.Entities;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>A step with something to say, of which it picks one line each time.</summary>
public abstract class LinesAction(string usual) : ActionScript
{
    public List<string> messages = [usual];
    public ListSelectionMode selectionMode;
    int lastMessageIndex = -1;

    protected string Count => Labels.Count(messages, selectionMode, "messages") ?? usual;

    protected string GetMessage()
    {
        if (messages is not { Count: > 0 }) messages = [usual];
        return ListUtil.GetNext(messages, selectionMode, ref lastMessageIndex) ?? "";
    }
}

/// <summary>Lets the player say something that only he sees.</summary>
[ForArchives]
public sealed class AS_PlayerSay() : LinesAction("Valtorr!")
{
    public override string CustomInspectorName() => $"Player say ({Count})";

    public override void StartAction()
    {
        string message = GetMessage();
        if (!string.IsNullOrWhiteSpace(message) && Entity.mainPlayer?.Name is { } me) UIChatActions.SpawnBubble(me, message);
    }
}

/// <summary>Writes a line or command as if the player had typed it. What he is typing stays.</summary>
[ForArchives]
public sealed class AS_PlayerSaytoChat : ActionScript
{
    public string message = "Valtorr!";

    public override string CustomInspectorName() => $"Chat: ({message})";
    public override void StartAction() => UIChat.sendMapCommand(message);
}

/// <summary>Writes one of several lines or commands as if the player had typed it.</summary>
[ForArchives]
public sealed class AS_PlayerSayToChatList() : LinesAction("Valtorr!")
{
    public override string CustomInspectorName() => $"Chat: ({Count})";
    public override void StartAction() => UIChat.sendMapCommand(GetMessage());
}

/// <summary>Lets all other players say something that only this player sees.</summary>
[ForArchives]
public sealed class AS_OtherPlayerSay : ActionScript
{
    public string message = "Valtorr!";

    public override string CustomInspectorName() => $"Pther Players say ({message})";

    public override void StartAction()
    {
        foreach (var other in Area.currentArea?.allEntities ?? [])
            if (other is Player { isMainPlayer: false, Name: { } name }) UIChatActions.SpawnBubble(name, message);
    }
}

/// <summary>Tells the player something.</summary>
[ForArchives]
public sealed class AS_Notification : ActionScript
{
    public string message = "Goodbye Universe!";
    public bool showInChat = true;
    /// <summary>Whether it is a hint that nobody needs twice on the same day.</summary>
    public bool onceADay;

    public override string CustomInspectorName() => $"Notification \"{message}\"";

    public override void StartAction()
    {
        if (!onceADay || HintsOfToday.Add(message)) Tell(message, showInChat);
    }

    internal static void Tell(string message, bool showInChat)
    {
        UINotify.Show(StringReplace.Replace(message), 3);
        if (showInChat) ChatLines.Add(StringReplace.Replace(message));
    }
}

/// <summary>Tells the player one of several things.</summary>
[ForArchives]
public sealed class AS_NotificationList() : LinesAction("Goodbye Universe!")
{
    public bool showInChat = true;

    public override string CustomInspectorName() => $"Notification ({Count})";
    public override void StartAction() => AS_Notification.Tell(GetMessage(), showInChat);
}

/// <summary>Lets the player stand still.</summary>
[ForArchives]
public sealed class AS_PlayerStopWalking : ActionScript
{
    public override string CustomInspectorName() => "Player stop walking";
    public override void StartAction() => Entity.mainPlayer?.StopWalking();
}

/// <summary>Shakes the picture.</summary>
[ForArchives]
public sealed class AS_ScreenShake : ActionScript
{
    public float shakePower = 0.1f, shakeDuration = 0.3f;

    public override string CustomInspectorName() => "Screen Shake";
    public override void StartAction() => UICameraShake.instance.OrNull()?.Shake(shakePower, shakeDuration);
}
