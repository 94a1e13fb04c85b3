using Everglow.Engine.Animation;

namespace Everglow.Ui;

/// <summary>Grows an object to its size when it appears.</summary>
[LooksOnly]
public sealed class UIScaleIn : Component
{
    public float from, to = 1, time = 0.2f;
    public Ease easeType = Ease.OutQuad;
    /// <summary>Called when it has its full size.</summary>
    [CodeOnly] public Action? callback { get; set; }

    Tween? growth;

    protected override void OnEnabled()
    {
        growth?.Kill();
        Transform.Scale = new(from, from, 0);
        growth = Tween.To(() => from, value => Transform.Scale = new(value, value, 0), to, time).Ease(easeType).Bind(this);
        growth.Completed.Add(() => callback?.Invoke());
    }

    protected override void OnDisabled() => growth?.Kill();
}
