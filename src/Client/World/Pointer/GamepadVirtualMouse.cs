using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Settings;

namespace Everglow.World;

/// <summary>A pointer that the controller's right stick moves. It works on the UI and the world like a mouse.</summary>
public sealed class GamepadVirtualMouse : Component
{
    /// <summary>Its image; the pivot is the point that clicks.</summary>
    [Required] public UiRect cursor = null!;
    public float referenceScreenHeight = 1080;
    /// <summary>Pixels a second with the stick fully tilted, on a screen of the reference height.</summary>
    public float speed = 2000;
    public float deadzone = 0.2f;
    public float idleHideSeconds = 3;

    readonly UiPointer pointer = new(UiPointer.Led);
    readonly WorldDrag drag = new();
    Vector2 cursorScreenPos;
    Vector3 cursorBaseScale;
    float idleTimer;
    bool pressActive;

    public static GamepadVirtualMouse? Instance { get; private set; }
    /// <summary>Whom it has pressed last.</summary>
    [field: PerVisit] public static Entity? Chosen { get; private set; }

    public bool CursorVisible { get; private set; }
    /// <summary>Where it points; null while the player uses something else.</summary>
    public static Vector2? Position => LastUsedInputDevice.IsGamepad && Instance is { CursorVisible: true } it ? it.cursorScreenPos : null;
    public float ResolutionRatio => referenceScreenHeight > 0 ? Screen.Height / referenceScreenHeight : 1;

    protected override void OnCreated()
    {
        Instance = this;
        cursorBaseScale = cursor.Scale;
        cursor.Object.IsActive = false;
    }

    protected override void OnDisabled() => SetVisible(false);

    protected override void OnDestroyed()
    {
        if (Instance == this) Instance = null;
    }

    protected override void OnUpdate()
    {
        if (Devices.Gamepad is not { } pad)
        {
            SetVisible(false);
            return;
        }
        var (trigger, press) = (pad["rightTrigger"], pad["rightStickPress"]);
        bool isHeld = trigger.IsDown || press.IsDown;
        Steer(pad.RightStick);
        if (!CursorVisible) return;
        (cursor.Scale, cursor.WorldPosition) = (cursorBaseScale * ResolutionRatio, new(cursorScreenPos, 0));
        pointer.Run(cursorScreenPos, pressActive && isHeld, Clock.Unscaled);
        drag.Move(cursorScreenPos, isHeld);
        if (pressActive) pressActive = isHeld;
        // A button that is being chosen for an action does not click.
        else if (!KeyBindings.IsListening && (trigger.Take() || press.Take())) BeginPress();
    }

    void Steer(Vector2 stick)
    {
        float magnitude = stick.Length();
        if (magnitude < deadzone)
        {
            idleTimer = pressActive || drag.IsRunning ? idleHideSeconds : idleTimer - Clock.UnscaledDelta;
            if (idleTimer <= 0) SetVisible(false);
            return;
        }
        idleTimer = idleHideSeconds;
        if (CursorVisible)
        {
            float share = deadzone < 1 ? (MathF.Min(magnitude, 1) - deadzone) / (1 - deadzone) : 0;
            var way = stick / magnitude * (SettingsManager.GamepadMouseSpeed * share * speed * ResolutionRatio * Clock.UnscaledDelta);
            cursorScreenPos = Vector2.Clamp(cursorScreenPos + way, Vector2.Zero, Screen.Size - Vector2.One);
            return;
        }
        cursorScreenPos = Screen.Size / 2;
        SetVisible(true);
    }

    void SetVisible(bool visible)
    {
        if (visible == CursorVisible) return;
        CursorVisible = visible;
        if (cursor.IsAlive()) cursor.Object.IsActive = visible;
        if (visible) return;
        pressActive = false;
        pointer.Cancel();
    }

    void BeginPress()
    {
        if (pointer.Target == null)
        {
            if (!drag.Begin(cursorScreenPos)) ClickWorldUnderCursor();
            return;
        }
        pressActive = true;
        pointer.Run(cursorScreenPos, true, Clock.Unscaled);
    }

    void ClickWorldUnderCursor()
    {
        if (!InputManager.InputEnabled || InputManager.IsChoosingSkill || !WorldPointer.TryWorld(cursorScreenPos, out var world)) return;
        if (WorldPointer.PressThing(world) || BodyUnderCursor() is not { } body) return;
        body.ClickMe();
        Chosen = body.target;
    }

    /// <summary>The living hostile monster under the pointer.</summary>
    public Entity? GetHostileEnemyUnderCursor() =>
        BodyUnderCursor()?.target is Monster { isHostile: true, currentState: not Entity.State.Dead } enemy ? enemy : null;

    Targetable? BodyUnderCursor() =>
        CursorVisible && InputManager.InputEnabled && WorldPointer.TryWorld(cursorScreenPos, out var world)
            ? WorldPointer.FindBody(world) : null;
}
