using System.Numerics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Input;

/// <summary>An action of the player, independent of the control that triggers it.</summary>
public sealed class BoundAction(ActionMap map, string name)
{
    bool waitsForRelease, wentDown, hasBegun;

    public ActionMap Map { get; } = map;
    public string Name { get; } = name;
    public List<Binding> Bindings { get; } = [];
    /// <summary>Whether it was pressed in this frame, and nobody has taken the press.</summary>
    public bool WentDown => wentDown && AnyControlWentDown();
    public bool CameUp { get; private set; }
    public bool IsDown { get; private set; }
    /// <summary>Raised when one of its controls leaves its rest; for a key that is the press itself.</summary>
    public Signal Started { get; } = new();
    /// <summary>Raised when it is pressed.</summary>
    public Signal Performed { get; } = new();

    /// <summary>A direction of length 0 to 1; for a button how far it is pressed, as X.</summary>
    public Vector2 Value
    {
        get
        {
            var value = Vector2.Zero;
            if (!Map.Enabled) return value;
            for (int i = 0; i < Bindings.Count; i++)
            {
                var binding = Bindings[i];
                if (binding.IsComposite)
                    value = Longer(value, Controls.Direction(Control(i + 1), Control(i + 2), Control(i + 3), Control(i + 4)));
                else if (!binding.IsPart) value = Longer(value, Controls.ReadValue(Controls.Find(binding.DeviceName), binding.ControlName));
            }
            return value;
        }
    }

    /// <summary>Adds four controls that together make a direction.</summary>
    public BoundAction AddDirection(string up, string down, string left, string right)
    {
        Bindings.Add(new("", isComposite: true));
        foreach (string path in (ReadOnlySpan<string>)[up, down, left, right]) Bindings.Add(new(path, isPart: true));
        return this;
    }

    /// <summary>Whether it was pressed in this frame. Whoever asks has the press, whatever else its keys and buttons can do.</summary>
    public bool Take() => wentDown && TakeControls();

    /// <summary>Whether one of its buttons was pressed in this frame, even while the map is disabled.</summary>
    /// <param name="device">Only buttons of that device: "Keyboard", "Gamepad".</param>
    public bool AnyControlWentDown(string? device = null) => Any(static button => button.WentDown, device);

    /// <summary>The same, and takes the press.</summary>
    public bool TakeControls(string? device = null) => Any(static button => button.Take(), device);

    /// <summary>Whether one of its buttons is held, even while the map is disabled.</summary>
    public bool HoldsControls() => Any(static button => button.IsDown);

    bool Any(Func<ButtonControl, bool> test, string? device = null)
    {
        bool isAny = false;
        foreach (var binding in Bindings)
            if (!binding.IsComposite && (device == null || binding.DeviceName.Equals(device, StringComparison.OrdinalIgnoreCase)))
                isAny |= test(Controls.Find(binding.DeviceName)[binding.ControlName]);
        return isAny;
    }

    internal void Reset()
    {
        Clear();
        // A button that is held already was pressed for something else.
        waitsForRelease = Any(static button => button.IsDown);
    }

    internal void CatchUp()
    {
        waitsForRelease = Any(static button => button is { IsDown: true, WentDown: false });
        Update(false);
    }

    internal void Clear() => (wentDown, CameUp, IsDown) = (false, false, false);

    internal void Update(bool isNew)
    {
        bool isPressed = false, cameUp = false, isDown = false, isSteady = false, had = hasBegun;
        hasBegun = false;
        foreach (var binding in Bindings)
        {
            if (binding.IsComposite) continue;
            var control = Controls.Find(binding.DeviceName)[binding.ControlName];
            isPressed |= control.WentDown;
            cameUp |= control.CameUp;
            isDown |= control.IsDown;
            hasBegun |= control.IsTouched || control.WentDown;
            isSteady |= control is { IsDown: true, WentDown: false, CameUp: false };
        }
        waitsForRelease = isDown && (waitsForRelease || isNew);
        bool isQuiet = waitsForRelease || isNew;
        // A device that was disconnected does not report that its buttons were released.
        cameUp |= IsDown && !isDown;
        // While one control holds the action, pressing a second one changes nothing.
        (wentDown, CameUp) = (isPressed && !isSteady && !isQuiet, cameUp && !isSteady && !isQuiet && (IsDown || isPressed));
        IsDown = isDown && !isQuiet;
        if (hasBegun && !had && !isQuiet) Started.Raise();
        if (wentDown) Performed.Raise();
    }

    ButtonControl Control(int binding) => Controls.Find(Bindings[binding].DeviceName)[Bindings[binding].ControlName];
    static Vector2 Longer(Vector2 a, Vector2 b) => b.LengthSquared() > a.LengthSquared() ? b : a;
}
