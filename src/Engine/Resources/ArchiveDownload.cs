using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>An archive on its way.</summary>
public sealed class ArchiveDownload
{
    public float Progress { get; internal set; }
    public Archive? Result { get; internal set; }
    public string? Error { get; internal set; }
    public Signal Done { get; } = new();
    public void Cancel() { }
}
