namespace Everglow.Engine.Core;

/// <summary>Work that only saves time. Whatever fails in it is logged, and is done when the game needs it.</summary>
public static class Ahead
{
    /// <summary>Does it on another thread.</summary>
    public static void Run(Action work) => Task.Run(() => Try(work));

    public static void Try(Action work)
    {
        try { work(); }
        catch (Exception error) { Log.Error($"{work.Method.Name} cannot work ahead: {error}"); }
    }
}
