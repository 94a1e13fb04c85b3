using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>The gem of an item, with its stats and traits; or the place for one.</summary>
public sealed class GemPanel : Component
{
    [Required] public SceneObject enhGO = null!, noEnhance = null!;
    [Required] public TextLabel EnhName = null!, EnhDetails = null!, damageVal = null!, traitSectionTitle = null!;
    /// <summary>Strength, endurance, dexterity, intelligence, wisdom and luck.</summary>
    [Required] public TextLabel[] numbers = [];
    [Required] public Image miniIcon_enh = null!, miniRarity_enh = null!;
    [Required] public SlotDots traitSectionSlots = null!;
    [Required] public TraitCard[] traitCards = [];

    /// <param name="item">Whose gem it is.</param>
    /// <param name="showsGem">Whether a gem is shown at all.</param>
    /// <param name="showsPlace">Whether the place for a missing gem is shown.</param>
    public void Show(Item item, bool showsGem, bool showsPlace)
    {
        var gem = showsGem && item.isEnhanceable() ? item.ItemPattern : null;
        enhGO.IsActive = gem != null;
        noEnhance.IsActive = showsPlace && item.isEnhanceable() && item.ItemPattern == null;
        SetupGemTraits(item, gem);
        if (gem == null) return;
        EnhName.Text = gem.Name + " Gem";
        EnhDetails.Text = $"Level {gem.Level}, {gem.GetQualityName()} Power {gem.Power}";
        (damageVal.Text, damageVal.Object.IsActive) = (ItemWords.Damage(gem), gem.Base > 0);
        (miniIcon_enh.Sprite, miniRarity_enh.Color) = (ListTab.LoadIcon(item.getGemTabType()), gem.GetColorCode());
        int[] stats = gem.Stats;
        for (int i = 0; i < stats.Length; i++) numbers[i].Text = Math.Max(0, stats[i]).ToString();
    }

    void SetupGemTraits(Item item, Pattern? gem)
    {
        (traitSectionTitle.Object.IsActive, traitSectionSlots.Object.IsActive) = (gem != null, gem != null);
        for (int i = 0; i < traitCards.Length; i++)
        {
            var trait = gem?.TraitList.ElementAtOrDefault(i);
            traitCards[i].Object.IsActive = trait != null;
            if (trait != null) traitCards[i].Fill(trait);
        }
        if (gem == null) return;
        traitSectionTitle.Text = item.TraitFamilyName() + " Traits";
        traitSectionSlots.Set(gem.SlotsUsed, gem.MaxSlots);
    }
}
