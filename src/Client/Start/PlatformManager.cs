using Everglow.World;

namespace Everglow.Start;

/// <summary>Stays through every scene and holds the system's own components.</summary>
public sealed class PlatformManager : Component
{
    static PlatformManager? first;

    protected override void OnCreated()
    {
        // Each new scene contains another one, which must not even be enabled.
        if (first.IsAlive())
        {
            Object.IsActive = false;
            Object.Destroy();
            return;
        }
        first = this;
        Transform.SetParent(null);
        Scenes.Keep(Object);
        CursorManager.Bootstrap();
    }

    protected override void OnStart() => Object.Get<StateMachine>()?.Change("Android");
}
