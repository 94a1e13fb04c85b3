using Everglow.Engine.Scene;

namespace Everglow.Engine.Audio;

/// <summary>Mixes all voices into one stream.</summary>
public static class Mixer
{
    internal static void Join(Host host) { }
}
