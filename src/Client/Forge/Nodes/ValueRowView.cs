/*
 * Lays out a value with its label: the cell stands to the right of the label, or below it when the
 * value is long. Show picks the layout from the state of the component; each layout places box and
 * label first and then has the ValueCell draw itself. Drawing resets the font, color and text of
 * the cell, so whatever a layout adds, such as a unit or the words Yes and No, has to follow that
 * call.
 */
using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Shows a value with its label.</summary>
public sealed class ValueRowView : RowView
{
    /// <summary>Left and right of what it shows.</summary>
    public const float Padding = 12;
    const float Gap = 8, MinBox = 70, Widest = 0.6f;
    const float SansAdv = 6.9f, ToggleW = 76, ChevronWidth = 24;

    /// <summary>
    /// Lower case, because SplitUnit lowers the text in brackets before it looks here.
    /// </summary>
    static readonly string[] units = ["ms", "s", "units/sec"];

    [Required] public TextLabel label = null!;
    [Required] public ValueCell box = null!;
    /// <summary>Shows that a click opens a list.</summary>
    public SceneObject? chevron;

    ValueComponent it = null!;

    UiRect Box => (UiRect)box.Transform;

    public override void Show(NodeComponent row)
    {
        it = (ValueComponent)row;
        var (name, unit) = it is InputField { IsText: false } ? SplitUnit(it.Label) : (it.Label, "");
        label.Text = name;
        chevron?.IsActive = !it.IsNull;
        // The order matters: an unset Yes / No button stops at IsNull and gets a plain line, not a
        // switch that stands on No.
        if (it is InputField { IsLong: true } text) ShowLong(text);
        else if (it.IsNull) ShowLine(it.NullDisplay.Length * SansAdv + 16);
        else if (it is InputButton { IsYesOrNo: true }) ShowToggle(it.Value == "true");
        else if (chevron != null) ShowLine(it.Value.Length * ValueCell.MonoAdv + ChevronWidth + 16);
        else ShowValue(unit);
    }

    void ShowLong(InputField text)
    {
        Put(label.Rect, new(0, 1), new(1, 1), new(0, 1), new(Padding, -6), new(-2 * Padding, 18));
        float height = text.Height - ValueCell.Top - ValueCell.Bottom;
        Put(Box, new(0, 1), new(1, 1), new(0, 1), new(Padding, -ValueCell.Top), new(-2 * Padding, height));
        // The width is read only after Put, since chips are laid out in the width that the box has
        // just been given.
        box.ShowLong(text, Box.Size.X);
    }

    void ShowLine(float width)
    {
        // The inner MathF.Max keeps the upper limit from falling below MinBox, which would make
        // Math.Clamp throw: an inner width of 100 gives 60, so 70 is used.
        PlaceCompact(Math.Clamp(width, MinBox, MathF.Max(MinBox, Widest * it.Owner.Kind.InnerWidth)));
        box.ShowLine(it, chevron is { IsActive: true } ? ChevronWidth : 8);
    }

    void PlaceCompact(float width)
    {
        Put(Box, new(1, 0.5f), new(1, 0.5f), new(1, 0.5f), new(-Padding, 0), new(width, SkillForgeTheme.Instance.fieldHeight));
        Put(label.Rect, default, Vector2.One, new(0, 0.5f), new(Padding, 0), new(-2 * Padding - Gap - width, 0));
    }

    void ShowValue(string unit)
    {
        // Counts letters: 12 with ms makes 2 + 2 + 1.5 = 5.5 letters, and 16 is added for the
        // sides.
        ShowLine((it.Value.Length + (unit == "" ? 0 : unit.Length + 1.5f)) * ValueCell.MonoAdv + 16);
        if (unit == "") return;
        box.value.Rich = true;
        box.value.Text = $"{it.Value}<space=4><color={SkillForgeTheme.Instance.textMuted}>{unit}</color>";
    }

    /// <summary>Takes the unit from the end of a label, for it stands beside the number.</summary>
    static (string Name, string Unit) SplitUnit(string label)
    {
        if (label.EndsWith(" %")) return (label[..^2], "%");
        // Delay (ms) is split at 5 into Delay and ms, while Damage (max) stays whole, as max is
        // not among the units.
        int from = label.LastIndexOf(" (");
        if (from <= 0 || label[^1] != ')') return (label, "");
        string unit = label[(from + 2)..^1].ToLowerInvariant();
        return units.Contains(unit) ? (label[..from], unit) : (label, "");
    }

    void ShowToggle(bool isOn)
    {
        var theme = SkillForgeTheme.Instance;
        PlaceCompact(ToggleW);
        box.ShowLine(it, 0);
        box.frame.Sprite = isOn ? theme.spToggleYes : theme.spToggleNo;
        (box.value.Font, box.value.Size, box.value.Align, box.value.Rich) = (theme.sansRegular, theme.sizeNote, Align.Left, true);
        // Takes away the left inset, so that the two pos tags count from the edge of the box.
        box.value.Rect.OffsetMin = default;
        var (yes, no) = isOn ? (theme.toggleOnText, theme.textSecondary) : (theme.textSecondary, theme.toggleOnText);
        box.value.Text = $"<pos=11><color={yes}>Yes</color><pos=51><color={no}>No</color>";
    }

    static void Put(UiRect rect, Vector2 anchorMin, Vector2 anchorMax, Vector2 pivot, Vector2 place, Vector2 size)
    {
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (anchorMin, anchorMax, pivot);
        (rect.Place, rect.SizeDelta) = (place, size);
    }
}
