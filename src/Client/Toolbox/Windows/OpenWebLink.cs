using Everglow.Ui;

namespace Everglow.Toolbox;

/// <summary>Offers to open a page in the player's browser.</summary>
[ForArchives]
public sealed class OpenWebLink : Component
{
    [Bindable] public void OpenLink(string url) => WebPages.Offer(url);
}
