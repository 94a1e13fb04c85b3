using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Items;
using Everglow.World;

namespace Everglow.Story;

/// <summary>An item on the page of a quest: a reward, or something to hand in. Pressing it shows the item.</summary>
public sealed class ItemRewardTMP : Component
{
    const string Missing = "You don't have this item yet";

    [Required] public TextLabel itemName = null!;
    public Image? icon;
    /// <summary>Shown on the reward that the player has chosen.</summary>
    [Required] public SceneObject chosen = null!;
    /// <summary>Shown while the player may choose it.</summary>
    [Required] public SceneObject offered = null!;

    /// <summary>Whether it is one of several, of which the player gets what he chooses.</summary>
    [CodeOnly]
    public bool selectable
    {
        get;
        set => offered.IsActive = field = value;
    }

    QuestRewardItem? myItem;
    QuestTurninItem? myRequirement;
    UIQuestDetail? uqd;
    Routine? flash;
    string words = "";

    public int selectID => myItem?.ID ?? -1;

    protected override void OnEnabled() => Hear(Game.Instance!.RefreshQuests, ShowCount);

    public void setData(QuestRewardItem item, QuestRewardType kind, UIQuestDetail page)
    {
        (myItem, uqd) = (item, page);
        setData(item);
        // What is not certain says so.
        if (kind is QuestRewardType.Roll or QuestRewardType.Random && item.Rate < 1) itemName.Text = words += $" ({item.Rate * 100:0.##}%)";
    }

    /// <summary>Shows an item that belongs to no quest. Pressing it does nothing.</summary>
    public void setData(Item item)
    {
        itemName.Text = words = item.Quantity > 1 ? $"{item.Name} x{item.Quantity}" : item.Name ?? "";
        SetIcon(item.isTrait ? Library.Load<Engine.Graphics.Sprite>("UI/Traits/Trait01") : ListTab.LoadIcon(item.getTabType()));
    }

    public void setRequirement(QuestTurninItem requirement, UIQuestDetail page)
    {
        (myRequirement, uqd, selectable) = (requirement, page, false);
        SetIcon(ListTab.LoadIcon(TabType.Misc));
        ShowCount();
    }

    void SetIcon(Engine.Graphics.Sprite? sign)
    {
        if (icon.IsAlive()) icon.Sprite = sign ?? ListTab.LoadIcon(TabType.All);
    }

    void ShowCount()
    {
        if (myRequirement != null && flash is not { IsRunning: true }) itemName.Text = myRequirement.DisplayMessage;
    }

    internal void ShowChosen(bool on)
    {
        (chosen.IsActive, offered.IsActive) = (on, selectable && !on);
        itemName.Text = on ? $"<color=yellow>{words}</color>" : words;
    }

    [Bindable]
    public void OnMouseDown()
    {
        if (selectable) uqd?.selectCallback(selectID);
        if (myItem != null) uqd?.ShowItem(myItem);
        else if (myRequirement?.WantedItem is { } wanted) PreviewRequirement(wanted);
    }

    void PreviewRequirement(int item)
    {
        if (Entity.myPlayerData.playerInventory.getItem(item) is { } held)
        {
            uqd?.ShowItem(held);
            return;
        }
        flash?.Stop();
        flash = Run(FlashMissingMessage());
    }

    IEnumerator<Wait> FlashMissingMessage()
    {
        itemName.Text = Missing;
        yield return Wait.Seconds(1);
        itemName.Text = myRequirement!.DisplayMessage;
    }
}
