namespace Everglow.Engine.Animation;

/// <summary>A component that hears what the animator on its object does.</summary>
public interface IStateListener
{
    void Entered(in StateInfo state);
    /// <summary>Comes in each frame after the one of entry.</summary>
    void Updated(in StateInfo state);
    void Left(in StateInfo state);
}
