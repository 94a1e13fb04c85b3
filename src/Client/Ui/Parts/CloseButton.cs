namespace Everglow.Ui;

/// <summary>Closes its window.</summary>
public class CloseButton : mouseObject
{
    public Transform? targetToClose;
    /// <summary>Whether the window is only hidden.</summary>
    public bool justHideWindow;

    protected override void OnStart() => targetToClose ??= Transform.Parent?.Parent;

    [Bindable]
    public virtual void CloseWindow()
    {
        if (!targetToClose.IsAlive()) return;
        if (justHideWindow) targetToClose.Object.IsActive = false;
        else CloseInstant();
    }

    [Bindable] public void CloseInstant() => targetToClose.OrNull()?.Object.Destroy();
}
