namespace Everglow.Engine.Physics;

/// <summary>An object in the world that reacts to the pointer being over it; called by the same dispatcher as <see cref="IWorldPress"/>.</summary>
public interface IWorldHover
{
    void OnWorldEnter() { }
    /// <summary>Called in each frame while the pointer is over it.</summary>
    void OnWorldOver() { }
    void OnWorldExit() { }
}
