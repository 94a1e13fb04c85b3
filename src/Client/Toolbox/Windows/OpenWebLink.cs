using Everglow.Engine.Platform;

namespace Everglow.Toolbox;

/// <summary>Opens a page in the player's browser.</summary>
[ForArchives]
public sealed class OpenWebLink : Component
{
    [Bindable] public void OpenLink(string url) => Desktop.Open(url);
}
