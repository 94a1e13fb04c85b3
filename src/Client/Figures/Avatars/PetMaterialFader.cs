using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Fades all of a pet together.</summary>
[ForArchives]
public sealed class PetMaterialFader : Component
{
    const string ColorProperty = "_Color";

    readonly record struct FadeTarget(SpriteRenderer? Sprite, Material? Material, float OriginalAlpha)
    {
        public void Apply(float t)
        {
            if (Sprite.IsAlive()) Sprite.Color = Sprite.Color.WithAlpha(OriginalAlpha * t);
            else Material?.Set(ColorProperty, Material.Color(ColorProperty).WithAlpha(OriginalAlpha * t));
        }
    }

    readonly List<FadeTarget> _targets = [];
    float _current = 1;
    Routine? _fadeRoutine;

    public bool IsFullyVisible => Num.Near(_current, 1);

    protected override void OnCreated()
    {
        var all = new List<Renderer>();
        Object.GetAllBelow(all, true);
        foreach (var renderer in all)
            if (renderer is SpriteRenderer sprite) _targets.Add(new(sprite, null, sprite.Color.A));
            else if (renderer.Material?.Has(ColorProperty) == true)
            {
                var own = renderer.OwnMaterial();
                _targets.Add(new(null, own, own.Color(ColorProperty).A));
            }
    }

    public void FadeIn(float duration) => StartFade(1, duration);
    public void FadeOut(float duration) => StartFade(0, duration);

    public void ResetMaterials()
    {
        _fadeRoutine?.Stop();
        Apply(1);
    }

    void Apply(float t)
    {
        _current = t;
        foreach (var target in _targets) target.Apply(t);
    }

    void StartFade(float target, float duration)
    {
        _fadeRoutine?.Stop();
        float way = MathF.Abs(target - _current);
        if (duration > 0 && way > 1e-6f) _fadeRoutine = Run(Fade(target, way * duration));
        else Apply(target);
    }

    IEnumerator<Wait> Fade(float target, float duration)
    {
        float start = _current;
        for (float elapsed = Clock.Delta; elapsed < duration; elapsed += Clock.Delta)
        {
            Apply(Num.Lerp(start, target, elapsed / duration));
            yield return Wait.NextFrame;
        }
        Apply(target);
        _fadeRoutine = null;
    }
}
