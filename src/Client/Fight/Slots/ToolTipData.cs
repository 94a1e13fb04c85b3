using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Skills;
using Everglow.Ui;

namespace Everglow.Fight;

/// <summary>The tooltip of a skill: what it does, its cost and its cooldown.</summary>
public sealed class ToolTipData : Component
{
    const float TextWidth = 411, TopPad = 16.2f, NameToDescGap = 2.3f, BottomPad = 25.5f, MinHeight = 234.7f, EdgeMargin = 16, Gap = 10;

    [Required] public TextLabel? nameText, descText;
    Skill? skill;
    float shownHaste;

    UiRect Rect => (UiRect)Transform;

    public void setupTT(Skill? shown)
    {
        skill = shown;
        shownHaste = CurrentHaste();
        Show(shown?.Name, SkillText());
    }

    public void setupItem(Item? item)
    {
        skill = null;
        Show(item?.Name, item?.Description);
    }

    public void setupPotion()
    {
        skill = null;
        Show("Consumable", "Please equip a potion, food, or consumable to this skill slot.");
    }

    /// <summary>Puts it above its button. On a phone the finger would cover it there, so it has a place beside all buttons.</summary>
    public void PlaceAt(UiRect button)
    {
        if (!PhonePlace.IsPhone) Rect.PlaceAbove(button, Gap, EdgeMargin);
    }

    void Show(string? name, string? description)
    {
        if (nameText == null || descText == null) return;
        nameText.Text = name ?? "";
        descText.Text = description ?? "";
        Layout();
    }

    static float CurrentHaste() => Entity.mainPlayer is { Stats.sta: { } stats } ? Skill.HasteMultiplier(stats.tha) : 1;

    string SkillText()
    {
        if (skill == null) return "";
        string price = skill.RegularMana >= 1 ? $"Cost: {skill.RegularMana} Mana" : "";
        if (skill.CurrentCooldownMs(shownHaste) is > 0 and var ms) price += $"{(price == "" ? "" : "   ")}Cooldown: {ms / 1000m:0.##}s";
        return price == "" || string.IsNullOrEmpty(skill.Description) ? price + skill.Description : price + "\n" + skill.Description;
    }

    /// <summary>Makes the box as high as its texts, or as the screen has room, but never lower than the least height.</summary>
    void Layout()
    {
        float nameHeight = nameText!.Measure(TextWidth).Y, top = nameHeight + TopPad + NameToDescGap;
        float height = top + BottomPad + descText!.Measure(TextWidth).Y;
        if (Rect.Parent is UiRect screen && Room(screen.Size.Y) is > MinHeight and var room) height = MathF.Min(height, room);
        Rect.SizeDelta = Rect.SizeDelta with { Y = height };
        SetRow(nameText, TopPad, nameHeight);
        SetRow(descText, top, MathF.Max(0, height - top - BottomPad));
    }

    /// <summary>The height that the box can have at its place without reaching an edge of the screen.</summary>
    float Room(float screenHeight)
    {
        float at = screenHeight * Rect.AnchorMin.Y + Rect.Place.Y, pivot = Rect.Pivot.Y;
        float above = pivot < 1 ? (screenHeight - EdgeMargin - at) / (1 - pivot) : float.MaxValue;
        float below = pivot > 0 ? (at - EdgeMargin) / pivot : float.MaxValue;
        return MathF.Min(above, below);
    }

    static void SetRow(TextLabel label, float top, float height)
    {
        var row = (UiRect)label.Transform;
        row.SizeDelta = new(TextWidth, height);
        row.Place = row.Place with { Y = -top };
    }

    protected override void OnUpdate()
    {
        if (skill is not { BaseCooldownMs: >= 1, CooldownFlat: false } || MathF.Abs(CurrentHaste() - shownHaste) < 1e-4f) return;
        shownHaste = CurrentHaste();
        descText!.Text = SkillText();
        Layout();
    }
}
