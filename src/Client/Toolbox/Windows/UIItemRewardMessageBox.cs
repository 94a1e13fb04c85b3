using Everglow.Entities;
using Everglow.Story;

namespace Everglow.Toolbox;

/// <summary>Fills a message box with rows of items.</summary>
[ForArchives]
public sealed class UIItemRewardMessageBox : Component
{
    public Template? itemPrefab;
    public Transform? itemsContainer;

    public void SpawnItems(Item[] items)
    {
        foreach (var item in items) itemPrefab?.Instantiate(itemsContainer).Get<ItemRewardTMP>()?.setData(item);
    }
}
