/*
 * Checks the arithmetic of user interface rectangles and of the groups that arrange them, with
 * numbers that can be worked out by hand. Tests build a small tree, mostly below root with Make,
 * and read sizes and places back in one of two ways. After a property change or Layout.Now the
 * answer must be ready on the next line; after Frame, the layout done within a frame has to supply
 * it. Rows placed by a vertical group are measured from the upper edge of their parent, so their
 * offsets go negative downwards.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Tests;

public sealed class UiLayoutTests : UiPage
{
    [Fact]
    public void Anchors_offsets_and_pivots_describe_the_same_rectangle()
    {
        Assert.Equal(new Vector2(1280, 720), root.Size);
        var parent = Make(root, "parent", 100, 100, 400, 200);
        var child = Make(parent, "child", 0, 0, 0, 0);
        (child.AnchorMin, child.AnchorMax, child.Pivot) = (new(0, 0), new(1, 1), new(0.5f));
        // The child fills its parent less 10 and 30 at the sides, 20 below and 40 above. SizeDelta
        // is OffsetMax minus OffsetMin, -30 - 10 = -40 across, and Place is OffsetMin plus pivot
        // times SizeDelta, 10 - 20 = -10.
        child.OffsetMin = new(10, 20);
        child.OffsetMax = new(-30, -40);
        Assert.Equal(new Vector2(360, 140), child.Size);
        Assert.Equal(new Vector2(-40, -60), child.SizeDelta);
        Assert.Equal(new Vector2(-10, -10), child.Place);
        Span<Vector3> corners = stackalloc Vector3[4];
        child.Corners(corners);
        // Corner 0 is the lower left one, corner 2 the upper right one.
        Assert.Equal((new Vector3(110, 120, 0), new Vector3(470, 260, 0)), (corners[0], corners[2]));
        parent.SizeDelta = new(500, 200);
        Assert.Equal(460, child.Size.X);
        child.Pivot = new(0, 0);
        // With the pivot in the lower left corner, Place is the distance from the parent's corner:
        // 300 - 100 = 200. A width of 50 in a parent 500 wide then needs a SizeDelta of 50 - 500 =
        // -450.
        child.WorldPosition = new(300, 300, 0);
        Assert.Equal(new Vector2(200, 200), child.Place);
        child.SetSize(0, 50);
        Assert.Equal((50f, -450f), (child.Size.X, child.SizeDelta.X));
    }

    [Fact]
    public void A_canvas_in_front_of_a_camera_fills_its_view_at_once()
    {
        var camera = new SceneObject("Main Camera") { Tag = "MainCamera" }.Add<Camera>();
        // Size is half the height of the view, so 22 units of the world hold the 1080 of the
        // reference. The window is 16 to 9 like the reference, so width and height both fit.
        camera.Size = 11;
        var rect = new SceneObject("hud").Add<UiRect>();
        rect.Object.Add<CanvasScaler>().Reference = new(1920, 1080);
        var canvas = rect.Object.Add<Canvas>();
        Assert.Equal((1920f, 1080f), (MathF.Round(rect.Size.X), MathF.Round(rect.Size.Y)));
        Assert.Equal(22f / 1080, rect.WorldScale.X, 6);
        // The canvas follows one unit in front of the camera, with no frame in between.
        camera.Transform.Position = new(50, 0, -10);
        Assert.Equal(new Vector3(50, 0, -9), rect.WorldPosition);
        var tag = Make(rect, "tag", 0, 0, 10, 10);
        // 11 above the centre of the camera is the upper edge of its view, which is 720 on the
        // screen.
        tag.WorldPosition = new(50, 11, 0);
        Assert.Equal(720, canvas.WorldToScreen(new(tag.WorldPosition.X, tag.WorldPosition.Y)).Y, 2);
        camera.Size = 5.5f;
        Assert.Equal(11f / 1080, rect.WorldScale.X, 6);
    }

    [Theory]
    [InlineData(0, Align.TopLeft, 3)]
    [InlineData(2, Align.TopRight, 2)]
    public void A_grid_breaks_its_rows_and_is_as_high_as_they_are(int columns, Align align, int inRow)
    {
        // With a column count of 0 the width decides: 100 less 20 of padding leaves 80, where
        // three cells and two gaps take 70 and a fourth cell would need 95.
        var rect = Make(root, "grid", 0, 0, 100, 0);
        var grid = rect.Object.Add<GridGroup>();
        (grid.Cell, grid.Spacing, grid.Padding, grid.Columns, grid.Align) = (new(20, 10), 5, new(10, 10, 3, 4), columns, align);
        rect.Object.Add<SizeFitter>().Height = Fit.Preferred;
        for (int i = 0; i < 5; i++) Make(rect, $"{i}", 0, 0, 1, 1);
        Layout.Now(rect);
        // Rounded up: five cells make 2 rows of three or 3 rows of two. The heights are then 7 +
        // 20 + 5 = 32 and 7 + 30 + 10 = 47.
        int rows = (5 + inRow - 1) / inRow;
        Assert.Equal(3 + 4 + rows * 10 + (rows - 1) * 5, rect.Size.Y);
        // Two cells and a gap are 45 wide, so against the right padding they begin at 100 - 10 -
        // 45 = 45.
        float left = align == Align.TopRight ? 45 : 10;
        for (int i = 0; i < 5; i++)
        {
            var cell = (UiRect)rect.Children[i];
            // WorldPosition is that of the pivot. Taking pivot times size off both gives the
            // distance between the lower left corners, whatever pivot the cell has.
            var corner = cell.WorldPosition - rect.WorldPosition + new Vector3(rect.Pivot * rect.Size - cell.Pivot * cell.Size, 0);
            Assert.Equal((new Vector2(20, 10), left + i % inRow * 25, rect.Size.Y - 3 - i / inRow * 15 - 10),
                (cell.Size, MathF.Round(corner.X, 3), MathF.Round(corner.Y, 3)));
        }
    }

    /// <summary>Widths 100, 50 and 0 (flexible) in a row 400 wide with padding 10 and spacing 5.</summary>
    [Theory]
    [InlineData(false, false, Align.TopLeft, "10,100 115,50 170,20")]
    [InlineData(false, false, Align.TopRight, "210,100 315,50 370,20")]
    [InlineData(true, false, Align.TopLeft, "10,100 115,50 170,220")]
    [InlineData(true, true, Align.TopLeft, "10,173.33 188.33,123.33 316.67,73.33")]
    [InlineData(false, true, Align.Top, "43.33,100 215,50 336.67,20")]
    public void A_row_distributes_its_width(bool sizes, bool expands, Align align, string wanted)
    {
        var row = Make(root, "row", 0, 0, 400, 100);
        var group = row.Object.Add<HorizontalGroup>();
        (group.Padding, group.Spacing, group.Align, group.SizeWidth, group.ExpandWidth) = (new(10, 10, 0, 0), 5, align, sizes, expands);
        float[] widths = [100, 50, 0];
        foreach (float width in widths)
        {
            var child = Make(row, "child", 0, 0, width == 0 ? 20 : width, 30);
            var element = child.Object.Add<LayoutElement>();
            element.PreferredWidth = width;
            // One flexible child takes all spare width. When the group expands, none is marked, so
            // that the equal shares come from the group.
            if (width == 0 && !expands) element.FlexibleWidth = 1;
        }
        Frame();
        // Padding and gaps leave 370. If the group sets widths, the wanted 150 leave 220, for the
        // flexible child or as 73.33 for each. If it expands without setting them, the children
        // keep 100, 50 and 20, and the spare 200 widens each cell by 66.67; centred in its cell,
        // the first starts at 10 + 33.33.
        Assert.Equal(wanted,
            string.Join(" ",
                row.Children.Select(child => $"{MathF.Round(((UiRect)child).Place.X, 2)},{MathF.Round(((UiRect)child).Size.X, 2)}")));
    }

    [Fact]
    public void A_list_grows_with_its_rows_and_layout_now_answers_on_the_next_line()
    {
        var list = Make(root, "list", 0, 0, 200, 10);
        list.Object.Add<VerticalGroup>().Spacing = 4;
        list.Object.Add<SizeFitter>().Height = Fit.Preferred;
        for (int i = 0; i < 3; i++) Make(list, "row", 0, 0, 200, 20);
        Layout.Now(list);
        Assert.Equal(68, list.Size.Y);
        // An inactive row takes neither height nor a gap: 2 * 20 + 4 = 44. The pivot of the last
        // row is its lower corner, so its Place is -44, not -24.
        list.Children[1].Object.IsActive = false;
        Frame();
        Assert.Equal(44, list.Size.Y);
        Assert.Equal(new Vector2(0, -44), ((UiRect)list.Children[2]).Place);
        list.ClearChildren();
        Frame();
        Assert.Equal(0, list.Size.Y);
    }

    [Theory]
    [InlineData(0, 0, 1, 1, 0.5f, 0.5f, 0, 0, -20, -10, "10,5 390,195")]
    [InlineData(0, 1, 0, 1, 0, 1, 8, -8, 100, 50, "8,142 108,192")]
    [InlineData(0.5f, 0.5f, 0.5f, 0.5f, 0.5f, 0.5f, 0, 0, 100, 50, "150,75 250,125")]
    [InlineData(1, 0, 1, 1, 1, 0.5f, -4, 0, 30, -20, "366,10 396,190")]
    [InlineData(0.25f, 0, 0.75f, 0, 0.5f, 0, 0, 6, 0, 20, "100,6 300,26")]
    public void Anchors_pivot_place_and_size_give_the_rectangle(float minX, float minY, float maxX, float maxY, float pivotX, float pivotY,
        float x, float y, float width, float height, string wanted)
    {
        var rect = new SceneObject("child", Make(root, "parent", 0, 0, 400, 200)).Add<UiRect>();
        rect.AnchorMin = new(minX, minY);
        rect.AnchorMax = new(maxX, maxY);
        rect.Pivot = new(pivotX, pivotY);
        rect.Place = new(x, y);
        rect.SizeDelta = new(width, height);
        // The parent stands at the origin, so world corners are also places within it. In the
        // fourth case the anchors lie on the right edge: the pivot is at 400 - 4 = 396, the width
        // of 30 reaches back to 366, and the height is 200 - 20 = 180.
        Assert.Equal(wanted, Edges(rect));
    }

    static string Edges(UiRect rect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.Corners(corners);
        return $"{MathF.Round(corners[0].X, 2)},{MathF.Round(corners[0].Y, 2)} {MathF.Round(corners[2].X, 2)},{MathF.Round(corners[2].Y, 2)}";
    }

    [Fact]
    public void Pages_are_resized_with_the_window_at_once()
    {
        // Screen is static, so the old size is put back even when the check fails; later tests
        // count on it.
        try
        {
            Platform.Screen.Request(800, 600);
            // The page has its new size without a frame. Its position is its centre, since that is
            // where its pivot lies.
            Assert.Equal((new Vector2(800, 600), new Vector3(400, 300, 0)), (root.Size, root.WorldPosition));
        }
        finally { Platform.Screen.Request(1280, 720); }
        Assert.Equal(new Vector2(1280, 720), root.Size);
    }

    [Fact]
    public void Rows_that_are_sized_by_their_contents_do_not_overlap()
    {
        var list = Make(root, "list", 0, 0, 200, 10);
        list.Object.Add<VerticalGroup>();
        list.Object.Add<SizeFitter>().Height = Fit.Preferred;
        for (int i = 1; i <= 3; i++)
        {
            var bubble = Make(list, "bubble", 0, 0, 200, 5);
            bubble.Object.Add<VerticalGroup>().Padding = new(0, 0, 2, 3);
            bubble.Object.Add<SizeFitter>().Height = Fit.Preferred;
            Make(bubble, "line", 0, 0, 100, i * 10);
        }
        // A bubble is its line plus 5 of padding: 15, 25 and 35 high. These heights must be
        // settled before the outer list places its rows; with the 5 from Make they would overlap.
        Layout.Now(list);
        Assert.Equal("75: 0 -15 -40", Heights());

        // A row that grows moves the others in the same frame.
        ((UiRect)list.Children[0].Children[0]).SizeDelta = new(100, 50);
        Frame();
        // The first bubble is now 50 + 5 = 55 high, which pushes the others down by 40.
        Assert.Equal("115: 0 -55 -80", Heights());

        string Heights() => $"{list.Size.Y}: {string.Join(" ", list.Children.Select(child => ((UiRect)child).OffsetMax.Y))}";
    }

    [Fact]
    public void Texts_take_as_many_lines_as_their_column_needs()
    {
        Resources.Library.MountGame();
        var list = Make(root, "list", 0, 0, 200, 0);
        var group = list.Object.Add<VerticalGroup>();
        (group.SizeWidth, group.SizeHeight, group.ExpandWidth) = (true, true, true);
        list.Object.Add<SizeFitter>().Height = Fit.Preferred;
        var label = Make(list, "text", 0, 0, 0, 0).Object.Add<TextLabel>();
        (label.Size, label.Text) = (20, "one two three four five six seven eight nine ten");
        var last = Make(list, "last", 0, 0, 0, 0);
        last.Object.Add<LayoutElement>().PreferredHeight = 10;
        Frame();
        Assert.Equal(200, label.Rect.Size.X);
        Assert.InRange(label.Layout.Lines.Length, 2, 5);
        // The next row starts where the text ends, so the label got the height of its wrapped
        // lines, which depends on the width given to it first.
        Assert.Equal(label.Rect.Size.Y, -last.OffsetMax.Y, 2);
        float before = list.Size.Y;
        list.SizeDelta = list.SizeDelta with { X = 400 };
        Layout.Now(list);
        // Twice the width needs fewer lines, so the height has to drop by at least 20, the size of
        // the letters.
        Assert.InRange(list.Size.Y, 20, before - 20);
        Assert.Equal(list.Size.Y, Layout.Preferred(list, 1), 2);
    }

    /// <summary>
    /// Answers each notice by raising the spacing of the group above it, which changes the room
    /// left for the rows and so this rectangle again.
    /// </summary>
    sealed class Restless : Component, IRectChanged
    {
        public int Heard;
        public void OnRectChanged()
        {
            Heard++;
            ((UiRect)Transform).Parent!.Object.Get<VerticalGroup>()!.Spacing++;
        }
    }

    [Fact]
    public void Layout_that_never_settles_does_not_hold_the_frame()
    {
        var list = Make(root, "list", 0, 0, 200, 100);
        var group = list.Object.Add<VerticalGroup>();
        (group.SizeHeight, group.ExpandHeight) = (true, true);
        var restless = Make(list, "row", 0, 0, 200, 0).Object.Add<Restless>();
        Make(list, "row", 0, 0, 200, 0);
        Frame();
        // The frame has to end although each notice asks for another layout. The limit shows as
        // three notices, so a change in the number of layout rounds would show here.
        Assert.Equal(3, restless.Heard);
    }
}
