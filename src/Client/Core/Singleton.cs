namespace Everglow.Core;

/// <summary>A component of which the scene has one, reached from everywhere.</summary>
public abstract class Singleton<T> : Component where T : Singleton<T>
{
    static T? instance;

    /// <summary>The one in the scene, or null.</summary>
    public static T? Instance => instance.OrNull();

    protected override void OnCreated()
    {
        if (!instance.IsAlive()) instance = (T)this;
    }

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
    }
}
