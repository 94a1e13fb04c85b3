using System.Diagnostics.CodeAnalysis;

namespace Everglow.Engine.Scene;

/// <summary>Base of everything that can be destroyed while others still refer to it.</summary>
public abstract class Lifetime
{
    internal bool IsDead;

    /// <summary>Destroys it at the end of this frame, or after some game time.</summary>
    public void Destroy(float delay = 0)
    {
        if (!IsDead) Host.Current.DestroyLater(this, delay);
    }

    /// <summary>Destroys it at once.</summary>
    public void DestroyNow()
    {
        if (!IsDead) End();
    }

    internal abstract void End();
}

public static class Existence
{
    /// <summary>Whether it is neither null nor destroyed.</summary>
    public static bool IsAlive([NotNullWhen(true)] this Lifetime? it) => it is { IsDead: false };

    /// <summary>Returns null for destroyed objects, so that ?. and ?? work with them.</summary>
    public static T? OrNull<T>(this T? it) where T : Lifetime => it is { IsDead: false } ? it : null;
}
