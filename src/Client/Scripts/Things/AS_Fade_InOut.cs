using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Scripts;

/// <summary>Lets something appear or disappear slowly.</summary>
[ForArchives]
public sealed class AS_Fade_InOut : ActionScriptWithEndActions
{
    public enum FadeMode { FadeIn, FadeOut }

    /// <summary>Whether it fades what another step works on.</summary>
    public bool GetTargetFromAS;
    public ActionScript? targetActionScript;
    public SceneObject? target;
    public FadeMode fadeMode;
    public float duration = 1;
    public Curve fadeCurve = Curve.Linear;
    public bool useUnscaledTime;
    public bool includeChildRenderers = true, activateBeforeFadeIn = true, deactivateAfterFadeOut;
    readonly List<SpriteRenderer> renderers = [];
    Routine? running;

    public SceneObject? GetTarget() =>
        GetTargetFromAS ? (targetActionScript.OrNull() ?? this).TargetOfAction : target.OrNull() ?? TargetOfAction;

    public override void StartAction()
    {
        if (GetTarget() is not { } it)
        {
            Log.Warning($"{Object.Name}: AS_Fade_InOut has no target object to fade.");
            EndAction();
            return;
        }
        if (fadeMode == FadeMode.FadeIn && activateBeforeFadeIn) it.IsActive = true;
        var group = it.Get<CanvasGroup>();
        renderers.Clear();
        if (group == null && includeChildRenderers) it.GetAllBelow(renderers, true);
        else if (group == null && it.Get<SpriteRenderer>() is { } own) renderers.Add(own);
        if (group == null && renderers.Count == 0)
        {
            Log.Warning($"{Object.Name}: AS_Fade_InOut could not find a CanvasGroup or SpriteRenderer on '{it.Name}' to fade.");
            EndAction();
            return;
        }
        running?.Stop();
        running = Run(Fade(it, group));
    }

    IEnumerator<Wait> Fade(SceneObject it, CanvasGroup? group)
    {
        var (from, to) = fadeMode == FadeMode.FadeIn ? (0, 1) : (1, 0);
        SetAlpha(group, from);
        for (float timer = 0; timer < duration;)
        {
            timer += useUnscaledTime ? Clock.UnscaledDelta : Clock.Delta;
            SetAlpha(group, from + fadeCurve.At(Num.Clamp01(timer / duration)) * (to - from));
            yield return Wait.NextFrame;
        }
        SetAlpha(group, to);
        if (fadeMode == FadeMode.FadeOut && deactivateAfterFadeOut && it.IsAlive()) it.IsActive = false;
        // It may have hidden itself, and would wait for nothing.
        if (IsRunning) EndAction();
        else DoEndAction();
    }

    void SetAlpha(CanvasGroup? group, float alpha)
    {
        if (group != null) group.Alpha = alpha;
        else
            foreach (var one in renderers)
                if (one.IsAlive()) one.Color = one.Color.WithAlpha(alpha);
    }
}
