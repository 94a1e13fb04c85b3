using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Locks the controls on and below its object while one of its requests waits for an answer.</summary>
public sealed class LockedWhilePending : Component
{
    CanvasGroup? group;

    /// <summary>Commands of the requests, such as "buyItem sellItem".</summary>
    public string Requests { get; set; } = "";

    protected override void OnEnabled()
    {
        group = Object.Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();
        Hear(PendingRequests.Changed, Follow);
        Follow();
    }

    void Follow() => group!.Interactable = !Requests.Split(' ').Any(PendingRequests.IsPending);
}
