using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Tools;

/// <summary>Shows a cell, a pad or a monster in the list of pads.</summary>
public sealed class PadListRow : Component
{
    [Required] public TextLabel label = null!;
    [Required] public SceneObject separator = null!, padSign = null!, hasChangesIcon = null!, monsterButtons = null!;
    [Required] public Button row = null!, page = null!, delete = null!;

    public Color cellColor, padColor, monsterColor;

    PadListEntry? shown;

    protected override void OnCreated()
    {
        page.Clicked.Add(() => NPCEdit.OpenMonsterPage((shown as PadListMonsterItem)?.Data.ID ?? 0));
        row.Clicked.Add(() => Object.GetAbove<NPCEdit>()?.Choose(shown!));
        delete.Clicked.Add(() =>
        {
            if (shown is PadListMonsterItem monster) Object.GetAbove<NPCEdit>()?.DeleteMonster(monster);
        });
    }

    public void Show(PadListEntry entry)
    {
        shown = entry;
        label.Text = entry.Label;
        label.Color = entry is PadListCellItem ? cellColor : entry is PadListItem ? padColor : monsterColor;
        label.Rect.OffsetMin = label.Rect.OffsetMin with { X = entry is PadListCellItem ? 4 : 28 };
        label.Rect.OffsetMax = label.Rect.OffsetMax with { X = entry is PadListMonsterItem ? -74 : -26 };
        separator.IsActive = entry is PadListCellItem { IsFirst: false };
        (padSign.IsActive, monsterButtons.IsActive) = (entry is PadListItem, entry is PadListMonsterItem);
        hasChangesIcon.IsActive = entry.HasChanges;
        ((UiRect)hasChangesIcon.Transform).Place = new(entry is PadListMonsterItem ? -62 : -12, 0);
        row.Interactable = entry is not PadListCellItem;
        row.Right = entry is PadListMonsterItem ? page : Object.GetAbove<NPCEdit>()?.frameDropdown;
    }
}
