using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Tools;

/// <summary>An aura of a clone.</summary>
public sealed class UIDevCloneAuraRow : Component
{
    [Required] public Image icon = null!;
    [Required] public TextLabel nameText = null!, stacksText = null!, timeText = null!;
    [Required] public CanvasGroup group = null!;
    public float hiddenAlpha = 0.5f;

    public void Fill(DevCloneAura aura)
    {
        icon.Sprite = AuraIconSlot.LoadIcon(aura.icon);
        icon.Enabled = icon.Sprite != null;
        nameText.Text = aura.name ?? "";
        stacksText.Text = aura.stacks < 2 ? "" : $"x{aura.stacks}";
        timeText.Text = UIDevClonePanel.Seconds(aura.msLeft);
        group.Alpha = aura.hidden ? hiddenAlpha : 1;
    }
}
