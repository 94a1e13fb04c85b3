namespace Everglow.Engine.Input;

/// <summary>A key, button or trigger. Presses and releases are reported for the whole frame, even if both happened within it.</summary>
public sealed class ButtonControl(Device device, string name)
{
    const float PressedFrom = 0.5f;

    public Device Device { get; } = device;
    public string Name { get; } = name;
    public float Value { get; private set; }
    public bool IsDown => Value >= PressedFrom;
    public bool WentDown { get; private set; }
    public bool CameUp { get; private set; }

    /// <summary>Whether it went down in this frame. Whoever acts on a press takes it, so that nobody else does in the same frame.</summary>
    public bool Take()
    {
        bool went = WentDown;
        WentDown = false;
        return went;
    }

    internal void BeginFrame() => (WentDown, CameUp) = (false, false);

    internal void Set(float value)
    {
        bool was = IsDown;
        Value = value;
        if (IsDown && !was) WentDown = true;
        if (!IsDown && was) CameUp = true;
    }
}
