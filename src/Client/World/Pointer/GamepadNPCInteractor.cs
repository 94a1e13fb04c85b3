using System.Numerics;
using Everglow.Audio;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>Marks whoever or whatever stands nearest to the player, and uses it with one button.</summary>
public sealed class GamepadNPCInteractor : Component
{
    public float interactRadius = 2.5f;
    /// <summary>So near above or below, everything counts as faced.</summary>
    public float facingDeadzone = 0.25f;
    /// <summary>How far above the player's feet distances are measured.</summary>
    public float selectionOriginYOffset = 4.5f;
    public float scanInterval = 0.06f;

    IProximityInteractable? current;
    float nextScanTime;

    /// <summary>Whoever and whatever can be chosen by standing near.</summary>
    public static List<IProximityInteractable> Active { get; } = [];

    public static GamepadNPCInteractor? Instance { get; private set; }

    protected override void OnCreated() => Instance = this;

    protected override void OnDestroyed()
    {
        if (Instance == this) Instance = null;
    }

    protected override void OnDisabled() => Select(null);

    protected override void OnUpdate()
    {
        // While somebody types, the mark stays and nothing else happens.
        bool typing = InputManager.IsTextInputFocused;
        if (Entity.mainPlayer is not { currentState: not Entity.State.Dead } player || player.eGO.OrNull() is not { } body || !InputManager.InputEnabled && !typing || IsCovered)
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
        if (GameInput.Instance is { InteractPressedThisFrame: true }) TriggerInteract();
    }

    static bool IsCovered => InputManager.ControllerHasSkills || UIWindow.AnyOpen || GameInput.Instance?.IsAnyWindowOrPanelOpen() == true || UIConfirmation.instance.IsAlive() || UIMessageBox.instance.IsAlive();

    void Select(IProximityInteractable? next)
    {
        if (next == current) return;
        if (current is Component old && old.IsAlive()) current.SetSelected(false);
        current = next;
        next?.SetSelected(true);
    }

    /// <summary>Uses what is marked.</summary>
    /// <returns>Whether anything was.</returns>
    public bool TriggerInteract()
    {
        if (current is not Component it || !it.IsAlive()) return false;
        current.Interact();
        return true;
    }

    /// <summary>The sound of a thing, or the usual one.</summary>
    public static void PlayInteractSound(string? own)
    {
        string sound = string.IsNullOrEmpty(own) ? "SFX_Interact" : own;
        if (!string.IsNullOrWhiteSpace(sound)) AudioManager.Play(sound);
    }

    /// <summary>The nearest within reach; what the player faces goes before all else.</summary>
    public IProximityInteractable? FindBest(Vector3 origin, bool facingRight)
    {
        var best = (It: (IProximityInteractable?)null, IsFaced: false, Distance: float.MaxValue);
        foreach (var candidate in Active)
        {
            if (!candidate.IsAvailable) continue;
            var way = candidate.InteractPoint - origin;
            float radius = candidate.InteractRadius > 0 ? candidate.InteractRadius : interactRadius, distance = way.X * way.X + way.Y * way.Y;
            if (distance > radius * radius) continue;
            bool isFaced = MathF.Abs(way.X) <= facingDeadzone || way.X >= 0 == facingRight;
            if (isFaced == best.IsFaced ? distance < best.Distance : isFaced) best = (candidate, isFaced, distance);
        }
        return best.It;
    }
}
