using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Tools;

/// <summary>A skill that all selected clones can use.</summary>
public sealed class UIDevCloneSlot : Component
{
    [Required] public Image background = null!;
    [Required] public TextLabel label = null!, cooldownText = null!;

    int slot;

    public void Set(int slot, Color color, string cooldown)
    {
        this.slot = slot;
        label.Text = slot == 0 ? "Auto" : slot.ToString();
        (background.Color, cooldownText.Text) = (color, cooldown);
    }

    [Bindable] public void Clicked() => Object.GetAbove<UIDevClonePanel>()!.SlotClicked(slot);
}
