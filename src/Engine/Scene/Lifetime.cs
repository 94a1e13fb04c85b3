using System.Diagnostics.CodeAnalysis;

namespace Everglow.Engine.Scene;

/// <summary>Something that can be destroyed while others still refer to it.</summary>
public abstract class Lifetime
{
    internal bool IsDead;

    /// <summary>Ends it at the end of this frame, or after some game time.</summary>
    public void Destroy(float delay = 0)
    {
        if (!IsDead) Host.Current.DestroyLater(this, delay);
    }

    /// <summary>Ends it inside this call.</summary>
    public void DestroyNow()
    {
        if (!IsDead) End();
    }

    internal abstract void End();
}

public static class Existence
{
    /// <summary>Whether it is there and not destroyed.</summary>
    public static bool IsAlive([NotNullWhen(true)] this Lifetime? it) => it is { IsDead: false };

    /// <summary>Itself while it exists, else null.</summary>
    public static T? OrNull<T>(this T? it) where T : Lifetime => it is { IsDead: false } ? it : null;
}
