using Everglow.World;

namespace Everglow.Start;

/// <summary>Lives on through every scene and holds what belongs to the system.</summary>
public sealed class PlatformManager : Component
{
    static PlatformManager? first;

    protected override void OnCreated()
    {
        // Each new scene brings another one along; it must not even wake up.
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
