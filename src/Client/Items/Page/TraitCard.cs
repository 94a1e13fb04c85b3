using Everglow.Engine.Text;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>A trait of a gem, with its effect and the slots that it takes.</summary>
public sealed class TraitCard : Component
{
    [Required] public TextLabel nameText = null!, costText = null!, levelText = null!, descText = null!;
    [Required] public SlotDots costDots = null!;

    public void Fill(TraitData trait)
    {
        nameText.Text = trait.Name ?? "";
        costText.Text = $"Slot Cost: {trait.Cost}";
        levelText.Text = trait.Lvl >= 1 ? $"Lvl {trait.Lvl}" : "";
        (descText.Text, descText.Object.IsActive) = (trait.Desc ?? "", !string.IsNullOrEmpty(trait.Desc));
        costDots.Set(trait.Cost, costDots.dots.Length);
    }
}
