using Everglow.Engine.Animation;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>A panel that slides in and out at the side.</summary>
[LooksOnly, ForArchives]
public sealed class UISlidingPanel : Component
{
    /// <summary>Its position when it is out; in is its position in the template.</summary>
    public float outPos;
    public float time = 0.3f;
    public Ease easeType = Ease.OutQuad;
    public SceneObject? toggleButtonGO;
    /// <summary>Called when a slide has ended.</summary>
    [CodeOnly] public Action? callback;

    float initPos;
    bool isInitialized;
    Tween? slide;

    [CodeOnly] public bool isIn { get; private set; } = true;

    protected override void OnEnabled()
    {
        if (isInitialized) return;
        isInitialized = true;
        initPos = ((UiRect)Transform).Place.X;
        Slide();
    }

    [Bindable]
    public void Slide()
    {
        var rect = (UiRect)Transform;
        var (from, to) = isIn ? (initPos, outPos) : (outPos, initPos);
        isIn = !isIn;
        if (toggleButtonGO.IsAlive()) toggleButtonGO.Transform.Scale = new(isIn ? -1 : 1, 1, 1);
        slide?.Kill();
        slide = Tween.To(() => from, x => rect.Place = rect.Place with { X = x }, to, time).Ease(easeType).Bind(rect);
        slide.Completed.Add(() => callback?.Invoke());
    }
}
