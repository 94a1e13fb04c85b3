using Everglow.Engine.Animation;

namespace Everglow.Looks;

/// <summary>A button that shows whether its option is selected.</summary>
public sealed class SelectableOptionButton : Component
{
    [CodeOnly] public bool Selected;
    /// <summary>Shown while it is selected.</summary>
    public SceneObject? selection;
    public Animator? animator;
    /// <summary>The name of its option.</summary>
    public string label = "";

    protected override void OnCreated()
    {
        animator ??= Object.Get<Animator>();
        if (animator != null) animator.KeepState = true;
    }

    public void SetSelected(bool value)
    {
        Selected = value;
        if (selection.IsAlive()) selection.IsActive = value;
        animator?.SetBool("isSelected", value);
    }
}
