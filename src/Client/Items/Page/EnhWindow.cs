using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>Gives an item enhancements of a kind, or takes them away.</summary>
[Window("UI/Enhancement")]
public sealed class EnhWindow : UIWindow
{
    const int MostDigits = 9;

    [Required] public TextLabel itemName = null!, enhCount = null!;
    [Required] public TextInput quantity = null!;
    [Required] public ItemStats stats = null!;
    [Required] public ComboBox enhType = null!;

    /// <summary>The most that the item can be given now.</summary>
    [CodeOnly] public int qtyRemain;
    InventoryItem? item;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(Entity.myPlayerData.playerInventory.itemUpdated, enhancementUpdated);
    }

    public void setItem(InventoryItem shown)
    {
        item = shown;
        stats.setItem(shown);
        (itemName.Text, quantity.Text) = (shown.Name ?? "", "0");
    }

    void enhancementUpdated(InventoryItem? changed)
    {
        if (changed != null && changed.ID == item?.ID) setItem(changed);
    }

    [Bindable]
    public void enhanceClick()
    {
        string text = quantity.Text;
        if (item == null || text.Length is 0 or > MostDigits || !text.All(char.IsAsciiDigit)) return;
        int wanted = int.Parse(text);
        if (wanted <= qtyRemain) Tellum.Instance?.sendRequest(new RequestEquipEnh((RequestEquipEnh.enhType)enhType.Value, item.ID, wanted));
    }

    [Bindable]
    public void removeClick()
    {
        if (item != null) Tellum.Instance?.sendRequest(new RequestRemoveEnh(item.ID));
    }
}
