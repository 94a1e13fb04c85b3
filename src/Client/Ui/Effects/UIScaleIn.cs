using Everglow.Engine.Animation;

namespace Everglow.Ui;

/// <summary>Grows an object to its size when it appears; on a phone, to that which its PhonePlace tells.</summary>
[LooksOnly, ForArchives]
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
        float size = PhonePlace.IsPhone && Object.Get<PhonePlace>() is { } phone ? phone.scale : 1;
        Transform.Scale = new(from * size, from * size, 0);
        growth = Tween.To(() => from, value => Transform.Scale = new(value * size, value * size, 0), to, time).Ease(easeType).Bind(this);
        growth.Completed.Add(() => callback?.Invoke());
    }

    protected override void OnDisabled() => growth?.Kill();
}
