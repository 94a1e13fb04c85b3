namespace Everglow.Core;

/// <summary>Lives on through every scene and holds what belongs to the system.</summary>
public sealed class PlatformManager : Component
{
    static PlatformManager? first;

    protected override void OnStart()
    {
        // Each new scene brings another one along.
        if (first.IsAlive() && first != this)
        {
            Object.Destroy();
            return;
        }
        first = this;
        Scenes.Keep(Object);
        Object.Get<StateMachine>()?.Change("Android");
    }
}
