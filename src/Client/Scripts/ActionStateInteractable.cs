/*
 * Offers a script state to the interact key. While enabled it stands in
 * GamepadNPCInteractor.Active with a point, a radius and its availability, and Interact starts the
 * state's actions. SetSelected makes the icon when it is first needed and afterwards only shows or
 * hides it, while OnUpdate holds a visible icon in place as its carrier moves or changes scale.
 */
using System.Numerics;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>Lets the interact key start a state that waits for a click.</summary>
[ForArchives]
public sealed class ActionStateInteractable : Component, IProximityInteractable
{
    public const float DefaultInteractionDistance = 2.5f;
    const float IconSize = 2;

    /// <summary>The state; without one it is that of its own object.</summary>
    public ActionState? actionState;
    /// <summary>From where the distance is measured.</summary>
    public Transform? interactionPoint;
    public float interactionDistance = DefaultInteractionDistance;
    /// <summary>What carries the icon.</summary>
    public Transform? iconAnchor;
    public Vector3 iconOffset;
    public string interactSound = "";

    SceneObject? iconInstance;
    Vector3 iconWorldOffset;

    public bool IsAvailable => actionState.OrNull() is { IsOver: false };
    public Vector3 InteractPoint => (interactionPoint.OrNull() ?? Transform).WorldPosition;
    public float InteractRadius => interactionDistance;
    Transform IconParent => iconAnchor.OrNull() ?? Transform;

    protected override void OnCreated() => actionState ??= Object.Get<ActionState>();

    protected override void OnEnabled()
    {
        GamepadNPCInteractor.Active.Add(this);
        Hear(ActionState.Pressed, state =>
        {
            // The signal tells which state was pressed, so states of other objects stay silent
            // here.
            if (state == actionState) GamepadNPCInteractor.PlayInteractSound(interactSound);
        });
    }

    protected override void OnDisabled()
    {
        GamepadNPCInteractor.Active.Remove(this);
        SetSelected(false);
    }

    public void Interact()
    {
        GamepadNPCInteractor.PlayInteractSound(interactSound);
        actionState.OrNull()?.StartActions();
    }

    public void SetSelected(bool on)
    {
        // An icon that was destroyed in the meantime is made anew.
        if (on && !iconInstance.IsAlive()) MakeIcon();
        if (iconInstance.IsAlive()) iconInstance.IsActive = on;
    }

    void MakeIcon()
    {
        iconInstance = Templates.Make("Prefab/Input Icon Sprite", IconParent);
        if (iconInstance == null) return;
        // Read before PlaceIcon moves the icon, so the prefab's own position is included. Changing
        // iconOffset later does not move an icon that exists.
        iconWorldOffset = iconInstance.Transform.Position + iconOffset;
        PlaceIcon(iconInstance.Transform);
    }

    /// <summary>The icon has one size, whatever carries it.</summary>
    void PlaceIcon(Transform icon)
    {
        icon.WorldPosition = IconParent.WorldPosition + iconWorldOffset;
        icon.WorldTurn = 0;
        var above = IconParent.WorldScale;
        // Cancels the carrier's scale: under a scale of 4 the icon gets 0.5, and 4 * 0.5 is 2
        // again.
        icon.Scale = new(IconSize / NotZero(above.X), IconSize / NotZero(above.Y), IconSize / NotZero(above.Z));
    }

    /// <summary>
    /// Keeps a carrier flattened to zero from causing a division by zero.
    /// </summary>
    static float NotZero(float scale) => Num.Near(scale, 0) ? 1 : scale;

    protected override void OnUpdate()
    {
        if (iconInstance.IsAlive() && iconInstance.IsActive) PlaceIcon(iconInstance.Transform);
    }
}
