using Everglow.Engine.Ui;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>The dialog popup (apop) of an NPC. It is hidden while windows cover it.</summary>
public sealed class Apop : Component, IDialogPart
{
    readonly HashSet<VynWindow> windowsCoveringMe = [];

    /// <summary>Whether a popup is open, hidden or not.</summary>
    public static bool IsActive => Game.IsTalking;

    /// <summary>Raised when a dialog or cutscene takes the screen, and with false when it gives it back.</summary>
    public static Signal<bool> TakesScreen { get; } = new();

    protected override void OnStart() => Game.currentApop = this;

    protected override void OnDestroyed()
    {
        if (Game.currentApop == this) Game.currentApop = null;
    }

    public void SuspendForWindow(VynWindow? window)
    {
        if (window == null) return;
        windowsCoveringMe.Add(window);
        SetApopHidden(true);
    }

    public void ReleaseWindow(VynWindow? window)
    {
        if (window != null) windowsCoveringMe.Remove(window);
        ShowWhenFree();
    }

    protected override void OnLateUpdate()
    {
        if (windowsCoveringMe.Count > 0) ShowWhenFree();
    }

    void ShowWhenFree()
    {
        windowsCoveringMe.RemoveWhere(static window => window is Component { IsRunning: false });
        if (windowsCoveringMe.Count == 0) SetApopHidden(false);
    }

    void SetApopHidden(bool hidden)
    {
        Hide(Object, hidden);
        if (Landmarks.WindowBand is not { } band) return;
        foreach (var panel in band.Transform.Children)
            if (panel.Object.Get<UIApopListManager>() != null) Hide(panel.Object, hidden);
    }

    static void Hide(SceneObject it, bool hidden)
    {
        var group = it.Get<CanvasGroup>() ?? it.Add<CanvasGroup>();
        (group.Alpha, group.BlocksPointer, group.Interactable) = (hidden ? 0 : 1, !hidden, !hidden);
        if (!hidden && it.GetBelow<FreshAnswers>(true) is { } answers) answers.Object.IsActive = true;
    }
}
