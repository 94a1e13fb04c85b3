using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseBulkOperation : Response
{
    public bool Success;
    public bool IsLootAll;
    public string? Message;
    public List<InventoryItem>? consumedLoot;

    public ResponseBulkOperation() => Cmd = "bulkOperation";

    public override void Execute()
    {
        if (!string.IsNullOrEmpty(Message))
        {
            if (Success) UINotify.Show(Message, 3);
            else UINotify.ShowError(Message, 3);
        }
        if (!Success) return;
        if (IsLootAll) Loot.Bag.OnBulkLootSuccess(consumedLoot);
        else Loot.Bag.OnBulkDiscardSuccess();
    }
}
