using Everglow.Engine.Text;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>Lists what a trade takes from the player.</summary>
public sealed class ItemListTurnin : Component
{
    [Required] public SceneObject Content = null!;
    [Required] public Template row = null!;

    readonly List<ItemTurninListItem> rows = [];

    public void setList(IReadOnlyList<mergeItemTurnin> needed)
    {
        while (rows.Count < needed.Count) rows.Add(row.Instantiate(Content.Transform).Get<ItemTurninListItem>()!);
        for (int i = 0; i < rows.Count; i++)
        {
            rows[i].Object.IsActive = i < needed.Count;
            if (i < needed.Count) rows[i].SetItemData(needed[i]);
        }
    }
}

/// <summary>A row with the name of a thing, how many the player has, and how many it takes.</summary>
public sealed class ItemTurninListItem : Component, IDevHoverInfo
{
    [Required] public TextLabel ItemName = null!, Quantity = null!;
    /// <summary>Whether a color tells if there are enough.</summary>
    public bool isColored;

    int itemID;

    string IDevHoverInfo.DevHoverInfo() => $"Item ID: {itemID}";

    public void SetItemData(mergeItemTurnin needed)
    {
        itemID = needed.ItemID;
        string name = string.IsNullOrEmpty(needed.Name) ? $"Item #{needed.ItemID}" : needed.Name;
        ItemName.Text = needed.IsWorn ? name + " <color=#FFB347>(unequip to trade)</color>" : name;
        string count = $"{needed.Owned:N0}/{needed.quantity:N0}";
        Quantity.Text = isColored ? $"<color={(needed.IsThere ? "#66FF66" : "#FF6666")}>{count}</color>" : count;
    }
}
