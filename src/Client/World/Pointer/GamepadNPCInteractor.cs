using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Platform;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>Marks the nearest NPC or object, and uses it with one button.</summary>
public sealed class GamepadNPCInteractor : Component
{
    public float interactRadius = 2.5f;
    /// <summary>Up to this horizontal distance everything counts as in front of the player.</summary>
    public float facingDeadzone = 0.25f;
    /// <summary>The height above the player's feet from which distances are measured.</summary>
    public float selectionOriginYOffset = 4.5f;
    public float scanInterval = 0.06f;

    IProximityInteractable? current;
    float nextScanTime;

    /// <summary>Everything that can be used by standing near it.</summary>
    public static List<IProximityInteractable> Active { get; } = [];

    public static GamepadNPCInteractor? Instance { get; private set; }

    /// <summary>Whether somebody or something is near enough.</summary>
    public bool HasTarget => current != null;

    protected override void OnCreated() => Instance = this;

    protected override void OnDestroyed()
    {
        if (Instance == this) Instance = null;
    }

    protected override void OnDisabled() => Select(null);

    protected override void OnUpdate()
    {
        // While the player types, the mark stays and the button does nothing.
        bool typing = InputManager.IsTextInputFocused;
        if (Entity.mainPlayer is not { currentState: not Entity.State.Dead } player || player.eGO.OrNull() is not { } body
            || !InputManager.InputEnabled && !typing || IsCovered)
        {
            Select(null);
            return;
        }
        if (Clock.Unscaled >= nextScanTime)
        {
            nextScanTime = Clock.Unscaled + scanInterval;
            Select(FindBest(body.Transform.WorldPosition + new Vector3(0, selectionOriginYOffset, 0), body.Transform.Scale.X >= 0));
        }
        if (typing || current == null) return;
        if (GameInput.Instance?.InteractPressedThisFrame() == true) TriggerInteract();
    }

    static bool IsCovered =>
        InputManager.ControllerHasSkills || UIWindow.AnyOpen || GameInput.Instance?.IsAnyWindowOrPanelOpen() == true
            || UIConfirmation.instance.IsAlive() || UIMessageBox.instance.IsAlive();

    void Select(IProximityInteractable? next)
    {
        if (next == current) return;
        if (current is Component old && old.IsAlive()) current.SetSelected(false);
        current = next;
        next?.SetSelected(true);
    }

    /// <summary>Uses the marked NPC or object.</summary>
    /// <returns>Whether one was marked.</returns>
    public bool TriggerInteract()
    {
        if (current is not Component it || !it.IsAlive()) return false;
        using (PlayerPress.Handle()) current.Interact();
        return true;
    }

    /// <summary>Plays the object's own sound, or the default one.</summary>
    public static void PlayInteractSound(string? own)
    {
        string sound = string.IsNullOrEmpty(own) ? "SFX_Interact" : own;
        if (!string.IsNullOrWhiteSpace(sound)) AudioManager.Play(sound);
    }

    /// <summary>The nearest one in range; those in front of the player come first.</summary>
    public IProximityInteractable? FindBest(Vector3 origin, bool facingRight)
    {
        var best = (It: (IProximityInteractable?)null, IsFaced: false, Distance: float.MaxValue);
        foreach (var candidate in Active)
        {
            if (!candidate.IsAvailable) continue;
            var way = candidate.InteractPoint - origin;
            float radius = candidate.InteractRadius > 0 ? candidate.InteractRadius : interactRadius,
                distance = way.X * way.X + way.Y * way.Y;
            if (distance > radius * radius) continue;
            bool isFaced = MathF.Abs(way.X) <= facingDeadzone || way.X >= 0 == facingRight;
            if (isFaced == best.IsFaced ? distance < best.Distance : isFaced) best = (candidate, isFaced, distance);
        }
        return best.It;
    }
}
