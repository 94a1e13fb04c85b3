/*
 * Switches off a canvas group's pointer blocking when the component is enabled, and a routine
 * switches it on again after the delay.
 */
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Ignores clicks for a short time after a panel has appeared, so that a double click does no harm.</summary>
public sealed class CanvasGroupPreventClick : Component
{
    public CanvasGroup? canvasGroup;
    public float preventClickDelay = 0.3f;

    Routine? guard;

    protected override void OnCreated()
    {
        canvasGroup ??= Object.Get<CanvasGroup>();
        if (canvasGroup == null) Log.Error("Missing canvas group at " + Object.Name);
    }

    protected override void OnEnabled() => RestartPreventClickCoroutine();
    protected override void OnDisabled() => KillPreventClickCoroutine();

    [Bindable]
    public void RestartPreventClickCoroutine()
    {
        // An older wait must stop first, or it would end the new one early: restarted after 0.2 of
        // 0.3 seconds, blocking would return at 0.3 instead of 0.5.
        KillPreventClickCoroutine();
        if (canvasGroup.IsAlive()) guard = Run(PreventClick(canvasGroup));
    }

    [Bindable] public void KillPreventClickCoroutine() => guard?.Stop();

    IEnumerator<Wait> PreventClick(CanvasGroup group)
    {
        group.BlocksPointer = false;
        yield return Wait.Seconds(preventClickDelay);
        group.BlocksPointer = true;
    }
}
