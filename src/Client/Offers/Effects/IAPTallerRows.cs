/*
 * Stretches the grid cells below it to use up the free height of the parent view. It works in late
 * update, and only after the height of the view or the content has changed. Heights are reckoned
 * from the first cell height seen, so repeated runs do not add up.
 */
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Makes the cards of a page taller where the screen has room below them.</summary>
[LooksOnly]
public sealed class IAPTallerRows : Component
{
    /// <summary>How many times as tall as they are drawn.</summary>
    public float most = 1.5f;

    readonly Dictionary<GridGroup, float> drawn = [];
    readonly List<GridGroup> grids = [];
    (float, float) last;

    protected override void OnEnabled() => last = default;

    protected override void OnLateUpdate()
    {
        if (Transform is not UiRect { Parent: UiRect { Size.Y: > 0 } view } content || last == (view.Size.Y, content.Size.Y)) return;
        last = (view.Size.Y, content.Size.Y);
        grids.Clear();
        Object.GetAllBelow(grids, false);
        float cards = 0, spare = view.Size.Y - Layout.Preferred(content, 1);
        foreach (var grid in grids)
        {
            float height = drawn.TryGetValue(grid, out float known) ? known : drawn[grid] = grid.Cell.Y;
            float rows = MathF.Round((Layout.Preferred((UiRect)grid.Transform, 1) + grid.Spacing) / (grid.Cell.Y + grid.Spacing));
            cards += rows * height;
            // Gives back what an earlier stretch took, as if the cells had their first height.
            spare += rows * (grid.Cell.Y - height);
        }
        if (cards <= 0) return;
        // Cards of 600 with 150 to spare give 1.25.
        float share = Math.Clamp(1 + spare / cards, 1, most);
        foreach (var grid in grids) grid.Cell = grid.Cell with { Y = MathF.Floor(drawn[grid] * share) };
    }
}
