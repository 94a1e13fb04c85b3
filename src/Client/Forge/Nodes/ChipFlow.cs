/*
 * Lays out the tokens of a list field as chips that wrap, with the add button after the last. Show
 * reuses the chips it has, makes more when they run out and hides the rest. HeightOf goes through
 * the same Flow without any chips, so its height fits only if it gets the same tokens and width. A
 * click on a chip or on the add button opens the graph's text editor, and what is typed there is
 * split into tokens again.
 */
using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Shows the things in a list, each to be changed or taken away, and a place to add one.</summary>
public sealed class ChipFlow : Component
{
    const float Gap = 4, ChipH = 22, CharW = 7.2f, Around = 26, Narrowest = 36, AddW = 28, EditWidth = 110;

    /// <summary>The model of all chips.</summary>
    [Required] public Button chip = null!;
    [Required] public Button add = null!;

    readonly List<Button> chips = [];
    InputField row = null!;

    protected override void OnCreated() => add.Clicked.Add(() => EditToken(row.ListTokens.Length, add));

    public void Show(InputField row, float width)
    {
        this.row = row;
        string[] tokens = row.ListTokens;
        while (chips.Count < tokens.Length) AddChip(chips.Count);
        Vector2 next = default;
        for (int i = 0; i < chips.Count; i++)
        {
            chips[i].Object.IsActive = i < tokens.Length;
            if (i >= tokens.Length) continue;
            chips[i].Text = tokens[i];
            Place((UiRect)chips[i].Transform, ref next, WidthOf(tokens[i], width), width);
        }
        Place((UiRect)add.Transform, ref next, AddW, width);
    }

    public static float HeightOf(string[] tokens, float width)
    {
        Vector2 next = default;
        foreach (string token in tokens) Flow(ref next, WidthOf(token, width), width);
        return Flow(ref next, AddW, width).Y + ChipH;
    }

    /// <summary>
    /// Four letters take 26 + 4 * 7.2 = 54.8; one letter would take 33.2 and is raised to 36.
    /// </summary>
    static float WidthOf(string token, float room) => MathF.Min(MathF.Max(Around + token.Length * CharW, Narrowest), room);

    /// <summary>Finds the place for a chip: beside the last one, or on the next line.</summary>
    static Vector2 Flow(ref Vector2 next, float size, float width)
    {
        // The first chip of a line stays there whatever its size. In a width of 100, a second chip
        // of 54.8 would end at 113.6, so it goes to (0, 26).
        if (next.X > 0 && next.X + size > width) next = new(0, next.Y + ChipH + Gap);
        var place = next;
        next.X += size + Gap;
        return place;
    }

    static void Place(UiRect rect, ref Vector2 next, float size, float width)
    {
        // Flow counts lines downwards, while y grows upwards here.
        rect.Place = Flow(ref next, size, width) * new Vector2(1, -1);
        rect.SizeDelta = new(size, ChipH);
    }

    /// <summary>
    /// The index can be bound for good, as chips are only hidden, never removed or reordered; the
    /// row is looked up at the click.
    /// </summary>
    void AddChip(int index)
    {
        var made = chip.Object.Clone(Transform).Get<Button>()!;
        chips.Add(made);
        made.Clicked.Add(() => EditToken(index, made));
        made.Object.Find("Close")!.Get<Button>()!.Clicked.Add(() => row.RemoveToken(index));
    }

    void EditToken(int index, Button at)
    {
        row.Owner.Graph.Selection.Select(row.Owner, row.Owner.IsSelected);
        string before = index < row.ListTokens.Length ? row.ListTokens[index] : "";
        row.Owner.Graph.Editors?.BeginText(row.Owner, (UiRect)at.Transform, before, text =>
        {
            if (text.Trim() != before) row.Replace(index, InputField.Split(text));
        }, Align.Left, new(EditWidth, 0));
    }
}
