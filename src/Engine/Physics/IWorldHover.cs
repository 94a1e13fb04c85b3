namespace Everglow.Engine.Physics;

/// <summary>Something in the world that knows when the pointer is over it; called by the dispatcher that also gives presses.</summary>
public interface IWorldHover
{
    void OnWorldEnter() { }
    /// <summary>Comes in each frame while the pointer is over it.</summary>
    void OnWorldOver() { }
    void OnWorldExit() { }
}
