using System.Reflection;
using Everglow.Engine.Graphics;

namespace Everglow.Core;

/// <summary>Marks a static field that lasts for one visit.</summary>
/// <remarks>Afterwards it gets its first value back; lists and signals are cleared.</remarks>
[AttributeUsage(AttributeTargets.Field)]
public sealed class PerVisitAttribute : Attribute;

/// <summary>One stay in the world, from the sign-in to its end.</summary>
public static class Visit
{
    static readonly List<Action> ends = [WebPicture.ForgetAll];
    static List<Action>? renewals;

    /// <summary>Raised when the player's data has arrived, so that every area can show what concerns it.</summary>
    public static Signal Began { get; } = new();

    /// <summary>Remembers the first values of all marked fields.</summary>
    /// <remarks>Called once the content is loaded, before anything else of the game.</remarks>
    public static void Prepare() => renewals ??= Marked.With<PerVisitAttribute>().ConvertAll(static member => Renewal((FieldInfo)member));

    static Action Renewal(FieldInfo field)
    {
        object? first = field.GetValue(null);
        return () => Renew(field, first);
    }

    static void Renew(FieldInfo field, object? first)
    {
        if (first?.GetType().GetMethod("Clear", []) is { } clear)
        {
            clear.Invoke(first, null);
            if (field.IsInitOnly) return;
        }
        else if (first is not (null or string or ValueType)) first = Activator.CreateInstance(first.GetType());
        field.SetValue(null, first);
    }

    /// <summary>Runs at the end of each visit. Fields that only need their first value back are marked instead.</summary>
    public static void AtEnd(Action act)
    {
        lock (ends) ends.Add(act);
    }

    /// <summary>Forgets the player, the world and all that was known of them.</summary>
    public static void End()
    {
        Action[] all;
        lock (ends) all = [.. ends, .. renewals ?? []];
        foreach (var act in all)
        {
            try { act(); }
            catch (Exception error) { Log.Error($"something of the last visit stays: {error}"); }
        }
    }
}
