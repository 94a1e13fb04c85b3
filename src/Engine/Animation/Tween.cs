using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>A value on its way to another.</summary>
public class Tween
{
    internal static void Join(Host host) { }
}
