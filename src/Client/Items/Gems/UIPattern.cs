using Everglow.Engine.Animation;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The gems that are in no item.</summary>
[Window("UI/Patterns")]
public sealed class UIPattern : ItemWindow
{
    [Required] public ItemList list = null!;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(Entity.myPlayerData.playerInventory.patternItemUpdated, ShowListNoScrollReset);
        Hear(list.OnItemClicked, OpenGem);
        showList();
    }

    protected override void showList() =>
        list.SetTheList(Entity.myPlayerData.playerInventory.GetPatternInventoryItems().OrderBy(static gem => gem.ID).ToList(), true);

    void OpenGem(Item gem)
    {
        list.OpenPage(gem);
        list.rows.RowOf(list.rows.Selected)?.Get<Animator>()?.Trigger("Selected");
    }

    // While a gem is open, this window only leads from one to the next.
    protected override void OnUpdate() => list.tabs!.Object.IsActive = PatternPreview.Instance == null;

    [Bindable] public void OpenInventory() => GameWindows.Open<UIInventory>();
}
