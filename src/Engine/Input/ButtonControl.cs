using Everglow.Engine.Platform;

namespace Everglow.Engine.Input;

/// <summary>A key, button or trigger. Presses and releases are reported for the whole frame, even if both happened within it.</summary>
public sealed class ButtonControl(string name)
{
    const float PressedFrom = 0.5f, TouchedFrom = 0.05f;

    bool isTaken;
    /// <summary>Where it was when its last movement was noticed.</summary>
    float noticed;

    public string Name { get; } = name;
    public float Value { get; private set; }
    public bool IsDown => Value >= PressedFrom;
    /// <summary>Whether it is pressed at all, such as a trigger that is pulled a little.</summary>
    public bool IsTouched => Value >= TouchedFrom;
    /// <summary>Whether it went down in this frame, and nobody has taken the press.</summary>
    public bool WentDown { get; private set; }
    public bool CameUp { get; private set; }
    /// <summary>Whether it is held down by a press that nobody has taken.</summary>
    public bool IsFree => IsDown && !isTaken;

    /// <summary>Whether it went down in this frame. Whoever asks has the press: for everybody after him there was none.</summary>
    public bool Take()
    {
        bool went = WentDown;
        (WentDown, isTaken) = (false, isTaken || went);
        return went;
    }

    internal void BeginFrame() => (WentDown, CameUp) = (false, false);

    /// <returns>Whether it has moved noticeably, maybe in many small steps. One that only trembles has not.</returns>
    internal bool Set(float value)
    {
        bool was = IsDown;
        Value = value;
        if (IsDown && !was)
        {
            (WentDown, isTaken) = (true, false);
            PlayerPress.Begin();
        }
        if (!IsDown && was) CameUp = true;
        if (MathF.Abs(value - noticed) < TouchedFrom) return false;
        noticed = value;
        return true;
    }
}
