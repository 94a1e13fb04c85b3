using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Shows a value in a box, on a node and beside the graph alike. A click changes it, a right click unsets it.</summary>
/// <remarks>Its size comes from the number of letters, so that it is right for nodes out of view too.</remarks>
public sealed class ValueCell : Component, IPointerDown, IPointerClick
{
    /// <summary>What a long row has above and below its box.</summary>
    public const float Top = 28, Bottom = 8;
    /// <summary>Width and height of a letter in its font, for each unit of its size.</summary>
    const float LetterShare = 0.6f, LineShare = 1.32f;
    const float Padding = 8, Edge = 5;
    const int LongLines = 4;

    [Required] public Image frame = null!;
    [Required] public TextLabel value = null!;

    ValueComponent it = null!;
    ChipFlow? chips;

    /// <summary>The width of a letter.</summary>
    public static float MonoAdv => LetterShare * SkillForgeTheme.Instance.sizeValue;
    public ValueComponent Row => it;
    /// <summary>Whether it has room for several lines.</summary>
    public bool IsLong { get; private set; }

    public static float HeightOf(InputField row, float width, int mostChips = InputField.MaxChips)
    {
        float inside = row.HasChips(mostChips) ? ChipFlow.HeightOf(row.ListTokens, width - 2 * Edge)
            : LineShare * SkillForgeTheme.Instance.sizeValue * LinesOf(row.Display, (int)((width - 2 * Padding) / MonoAdv));
        return 2 * Edge + inside;
    }

    static int LinesOf(string text, int room)
    {
        int lines = 0;
        foreach (string paragraph in text.Split('\n'))
        {
            lines++;
            int used = 0;
            foreach (string word in paragraph.Split(' '))
            {
                if (used > 0 && used + word.Length > room) (lines, used) = (lines + 1, 0);
                used += word.Length;
                lines += (used - 1) / room;                 // of a word that is longer than a line
                used = (used - 1) % room + 2;
            }
        }
        return Math.Min(lines, LongLines);
    }

    /// <summary>Shows the value over several lines, or as chips.</summary>
    public void ShowLong(InputField row, float width, int mostChips = InputField.MaxChips)
    {
        bool hasChips = row.HasChips(mostChips);
        (it, IsLong) = (row, true);
        Dress();
        (value.Align, value.Wrap, value.MaxLines) = (Align.TopLeft, true, LongLines);
        Inset(Padding, Edge, Padding);
        value.Text = hasChips ? "" : row.Display == "" ? "empty" : row.Display;
        ShowChips(hasChips ? row : null, width - 2 * Edge);
    }

    /// <summary>Shows the value in one line.</summary>
    /// <param name="right">The room for a sign on the right.</param>
    public void ShowLine(ValueComponent row, float right = Padding)
    {
        (it, IsLong) = (row, false);
        Dress();
        (value.Align, value.Wrap, value.MaxLines) = (Align.Right, false, 0);
        Inset(Padding, 0, right);
        value.Text = row.Display;
        ShowChips(null, 0);
    }

    void Dress()
    {
        var theme = SkillForgeTheme.Instance;
        (frame.Sprite, frame.Mode, frame.Color) = it.IsNull
            ? (theme.spFieldNull, ImageMode.Tiled, theme.nullDash) : (theme.spField, ImageMode.Sliced, Color.White);
        bool isWord = it.IsNull || IsLong && it.Display == "";
        (value.Font, value.Size) = isWord ? (theme.sansRegular, theme.sizeNote) : (theme.monoRegular, theme.sizeValue);
        (value.Color, value.Rich) = (isWord ? theme.textMuted : theme.textPrimary, false);
    }

    void Inset(float left, float edge, float right) => (value.Rect.OffsetMin, value.Rect.OffsetMax) = (new(left, edge), new(-right, -edge));

    void ShowChips(InputField? row, float width)
    {
        if (row != null) chips ??= Library.Load<Template>("ComponentsB/Chips")!.Instantiate(Transform).Get<ChipFlow>()!;
        if (chips == null) return;
        chips.Object.IsActive = row != null;
        if (row != null) chips.Show(row, width);
    }

    /// <summary>What is being typed elsewhere ends, and its node, if it stands on one, comes to the front.</summary>
    public void OnPointerDown(PointerEvent e)
    {
        UiEvents.Selected = null;
        Object.GetAbove<TemplateNode>()?.OnPointerDown(e);
    }

    public void OnPointerClick(PointerEvent e)
    {
        it.Owner.Graph.Selection.Select(it.Owner, it.Owner.IsSelected);
        it.OnCellClick(this, e.ClickedAs);
    }
}
