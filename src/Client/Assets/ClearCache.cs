using Everglow.Engine.Resources;

namespace Everglow.Assets;

/// <summary>Empties the cache of downloaded archives.</summary>
public static class ClearCache
{
    public static bool Clear() => Archives.ClearCache();
}
