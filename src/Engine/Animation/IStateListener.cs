namespace Everglow.Engine.Animation;

/// <summary>A component that is told about state changes of the animator on its object.</summary>
public interface IStateListener
{
    void Entered(in StateInfo state);
    /// <summary>Called in each frame after the one in which the state was entered.</summary>
    void Updated(in StateInfo state);
    void Left(in StateInfo state);
}
