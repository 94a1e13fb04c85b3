using Everglow.Engine.Scene;
namespace Everglow.Engine.Resources;

/// <summary>Versioned archives of content, downloaded once and kept on disk.</summary>
public static class Archives
{
    internal static void Join(Host host) { }
    public static ArchiveDownload Get(Uri address, int version, float timeout = 120) => new();
    public static bool ClearCache() => true;
}
