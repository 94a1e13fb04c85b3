using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>Plays the states of an animator set on its object and what lies below.</summary>
public sealed class Animator : Component
{
    internal static void Join(Host host) { }
}
