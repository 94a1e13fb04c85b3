namespace Everglow.Engine.Scene;

/// <summary>The condition on which a routine continues.</summary>
public readonly struct Wait
{
    internal enum Kind { Frame, EndOfFrame, Seconds, RealSeconds, Until, Steps, Routine, Task, Turn }

    internal readonly Kind What;
    internal readonly float Time;
    internal readonly object? Subject;

    Wait(Kind what, float time = 0, object? subject = null) => (What, Time, Subject) = (what, time, subject);

    public static Wait NextFrame => new(Kind.Frame);
    /// <summary>Until the next frame, where all that waits so goes on in the order in which it began to wait.</summary>
    internal static Wait Turn => new(Kind.Turn);
    /// <summary>Until this frame has been drawn.</summary>
    public static Wait EndOfFrame => new(Kind.EndOfFrame);
    public static Wait Seconds(float time) => new(Kind.Seconds, time);
    /// <summary>Seconds of real time; <see cref="Core.Clock.Scale"/> does not affect them.</summary>
    public static Wait RealSeconds(float time) => new(Kind.RealSeconds, time);
    /// <summary>Until the condition is true; it is checked once a frame.</summary>
    public static Wait Until(Func<bool> test) => new(Kind.Until, subject: test);
    /// <summary>Until these steps have finished; stopping the routine stops them too.</summary>
    public static Wait For(IEnumerator<Wait> steps) => new(Kind.Steps, subject: steps);
    /// <summary>Until another routine has ended; stopping this one does not stop it.</summary>
    public static Wait For(Routine other) => new(Kind.Routine, subject: other);
    public static Wait For(Task task) => new(Kind.Task, subject: task);
}
