using System.Numerics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Input;

/// <summary>An action of the player, independent of the control that triggers it.</summary>
public sealed class BoundAction(ActionMap map, string name)
{
    bool waitsForRelease, wentDown;

    public ActionMap Map { get; } = map;
    public string Name { get; } = name;
    public List<Binding> Bindings { get; } = [];
    /// <summary>Whether it was pressed in this frame, and nobody has taken the press.</summary>
    public bool WentDown => wentDown && AnyControlWentDown();
    public bool CameUp { get; private set; }
    public bool IsDown { get; private set; }
    /// <summary>A direction of length 0 to 1; for a button how far it is pressed, as X.</summary>
    public Vector2 Value { get; private set; }
    /// <summary>Raised when it is pressed.</summary>
    public Signal Performed { get; } = new();

    /// <summary>Adds four controls that together make a direction.</summary>
    public BoundAction AddDirection(string up, string down, string left, string right)
    {
        Bindings.Add(new("", isComposite: true));
        foreach (string path in (ReadOnlySpan<string>)[up, down, left, right]) Bindings.Add(new(path, isPart: true));
        return this;
    }

    /// <summary>Whether one of its buttons was pressed in this frame, even while the map is disabled.</summary>
    /// <param name="device">Only buttons of that device: "Keyboard", "Gamepad".</param>
    public bool AnyControlWentDown(string? device = null)
    {
        foreach (var binding in Bindings)
            if (!binding.IsComposite && (device == null || binding.DeviceName.Equals(device, StringComparison.OrdinalIgnoreCase))
                && Controls.Find(binding.DeviceName)[binding.ControlName].WentDown) return true;
        return false;
    }

    /// <summary>Uses up the press of its buttons, for every listener that comes later in this frame.</summary>
    public void Take()
    {
        foreach (var binding in Bindings)
            if (!binding.IsComposite) Controls.Find(binding.DeviceName)[binding.ControlName].Take();
    }

    internal void Reset()
    {
        (wentDown, CameUp, IsDown, Value, waitsForRelease) = (false, false, false, Vector2.Zero, false);
        // A button that is held already was pressed for something else.
        foreach (var binding in Bindings)
            if (!binding.IsComposite) waitsForRelease |= Controls.Find(binding.DeviceName)[binding.ControlName].IsDown;
    }

    internal void CatchUp()
    {
        waitsForRelease = false;
        foreach (var binding in Bindings)
            if (!binding.IsComposite) waitsForRelease |= Controls.Find(binding.DeviceName)[binding.ControlName] is { IsDown: true, WentDown: false };
        Update(false);
    }

    internal void Clear() => (wentDown, CameUp, IsDown, Value) = (false, false, false, Vector2.Zero);

    internal void Update(bool isNew)
    {
        bool isPressed = false, cameUp = false, isDown = false, isSteady = false;
        var value = Vector2.Zero;
        for (int i = 0; i < Bindings.Count; i++)
        {
            var binding = Bindings[i];
            if (binding.IsComposite)
            {
                if (i + 4 < Bindings.Count) value = Longer(value, Controls.Direction(Control(i + 1), Control(i + 2), Control(i + 3), Control(i + 4)));
                continue;
            }
            var device = Controls.Find(binding.DeviceName);
            var control = device[binding.ControlName];
            isPressed |= control.WentDown;
            cameUp |= control.CameUp;
            isDown |= control.IsDown;
            isSteady |= control is { IsDown: true, WentDown: false, CameUp: false };
            if (!binding.IsPart) value = Longer(value, Controls.ReadValue(device, binding.ControlName));
        }
        Value = value;
        waitsForRelease = isDown && (waitsForRelease || isNew);
        bool isQuiet = waitsForRelease || isNew;
        // A device that was disconnected does not report that its buttons were released.
        cameUp |= IsDown && !isDown;
        // While one control holds the action, pressing a second one changes nothing.
        (wentDown, CameUp) = (isPressed && !isSteady && !isQuiet, cameUp && !isSteady && !isQuiet && (IsDown || isPressed));
        IsDown = isDown && !isQuiet;
        if (wentDown) Performed.Raise();
    }

    ButtonControl Control(int binding) => Controls.Find(Bindings[binding].DeviceName)[Bindings[binding].ControlName];
    static Vector2 Longer(Vector2 a, Vector2 b) => b.LengthSquared() > a.LengthSquared() ? b : a;
}
