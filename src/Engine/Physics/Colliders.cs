using Everglow.Engine.Scene;

namespace Everglow.Engine.Physics;

/// <summary>Questions about what lies where.</summary>
public static class Colliders
{
    internal static void Join(Host host) { }
}
