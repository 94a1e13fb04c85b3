using Everglow.Engine.Text;
using Everglow.World;

namespace Everglow.Story;

/// <summary>An objective on the page of a quest, with its present count.</summary>
public sealed class UIRequiredItemTMP : Component
{
    [Required] public TextLabel itemText = null!;

    QuestTurninItem? itemRequired;

    protected override void OnEnabled() => Hear(Game.Instance!.RefreshQuests, setText);

    public void setItemData(QuestTurninItem item)
    {
        itemRequired = item;
        setText();
    }

    void setText()
    {
        if (itemRequired != null) itemText.Text = itemRequired.DisplayMessage;
    }
}
