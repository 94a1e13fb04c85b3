using Everglow.Engine.Animation;

namespace Everglow.Ui;

/// <summary>Lets a template darken and lighten its own background.</summary>
public sealed class DarkenOverlay : Component
{
    public Animator? anim;

    [Bindable] public void Darken() => anim?.Trigger("FadeIn");
    [Bindable] public void Lighten() => anim?.Trigger("FadeOut");
}
