/*
 * Places a button under a parent object and keeps its size and layer in step with the scene.
 * Attach stores the button and starts Place, which works over several frames and gives up if
 * either object has died meanwhile. BreakOutButton is a separate routine that lifts the parent out
 * of its surroundings once it holds a child.
 */
using Everglow.Engine.Graphics;

namespace Everglow.Entities;

/// <summary>Puts a button over an entity.</summary>
public sealed class ButtonAttach : Component
{
    const int HiddenLayer = 24, ShownLayer = 23;

    [CodeOnly] public SceneObject? ButtonParent;
    [CodeOnly] public SceneObject? ButtonInstance { get; private set; }

    protected override void OnEnabled() => GetButtonParent();

    /// <summary>
    /// A parent that is already set and alive is kept; otherwise one is looked up by name.
    /// </summary>
    public void GetButtonParent() => ButtonParent = ButtonParent.OrNull() ?? Object.Find("Apop");

    public void Attach(SceneObject button)
    {
        ButtonInstance = button;
        Run(Place(button));
    }

    IEnumerator<Wait> Place(SceneObject button)
    {
        yield return Wait.EndOfFrame;
        yield return Wait.EndOfFrame;
        if (!ButtonParent.IsAlive() || !button.IsAlive()) yield break;
        float size = (Camera.Main?.Size ?? 11) / 12 + 0.7f;
        button.Transform.Scale = new(size, size, 1);
        button.Transform.SetParent(ButtonParent.Transform, false);
        button.Transform.Position = default;
        // Below 0.2 the button moves up by what the scale lacks: 0.1 gives a height of 1.2. This
        // branch ends before any layer is changed.
        float scale = Landmarks.Entities.Transform.Scale.X;
        if (scale < 0.2f)
        {
            button.Transform.Position = new(0, 0.2f - scale + 1.1f, 1);
            yield break;
        }
        // While the parent is on the hidden layer the button shares it, and it moves to the shown
        // layer once the parent leaves that layer or dies.
        if (ButtonParent.Layer != HiddenLayer) yield break;
        Util.SetLayerRecursively(button, HiddenLayer);
        while (ButtonParent.IsAlive() && ButtonParent.Layer == HiddenLayer) yield return Wait.EndOfFrame;
        if (button.IsAlive()) Util.SetLayerRecursively(button, ShownLayer);
    }

    /// <summary>Keeps the button from turning and scaling with the entity.</summary>
    public IEnumerator<Wait> BreakOutButton()
    {
        yield return Wait.EndOfFrame;
        if (ButtonParent.OrNull()?.Transform is not { Children.Count: > 0 } place) yield break;
        place.SetParent(place.Parent?.Parent);
        place.Object.Name = Object.Name + "_Apop";
        place.Scale = System.Numerics.Vector3.One;
    }

    protected override void OnDestroyed()
    {
        // BreakOutButton may have moved the parent elsewhere in the tree, so it is destroyed
        // explicitly.
        ButtonParent?.Destroy();
        ButtonInstance?.Destroy();
    }
}
