/*
 * Compares the frame time of a widget page with that of a bare loop drawing as many rectangles,
 * then times a long list at rest, while scrolling and when laid out again. Run builds both scenes
 * in one offscreen host and switches between them by activating one and deactivating the other.
 * The time of a frame with neither is subtracted from the frame times. The order matters: the page
 * has to be drawn before the loop is timed, because the loop takes its rectangle count from it.
 */
using System.Diagnostics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Benchmarks;

/// <summary>A page of 300 widgets without input, compared with a plain loop that writes as many rectangles.</summary>
static class UiBenchmark
{
    const int Widgets = 300, Rows = 1000, Frames = 400;

    sealed class PlainPage : Drawable
    {
        public readonly List<UiRect> Rects = [];
        /// <summary>
        /// Zero until Run has counted the page's rectangles; until then Draw writes nothing.
        /// </summary>
        public int Quads;

        public override void Draw(Painter painter)
        {
            foreach (var rect in Rects)
                for (int i = 0; i < Quads; i++) painter.Quad(rect.World, rect.Area, Texture.White, new(0, 0, 1, 1), uint.MaxValue);
        }
    }

    public static void Run()
    {
        Library.MountGame();
        var host = new Host(HostOptions.Offscreen);
        var root = new SceneObject("Page").Add<UiRect>();
        root.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
        var picture = new Sprite(new Texture(32, 32), new(0, 0, 32, 32), new(0.5f), 100, new(8, 8, 8, 8));
        for (int i = 0; i < Widgets; i++) AddWidget(root, picture, i);

        var plain = new SceneObject("Plain").Add<PlainPage>();
        // The loop borrows the widgets' own rectangles, so both scenes cover the same places. It
        // reads them even while the page is inactive.
        foreach (var child in root.Children) plain.Rects.Add((UiRect)child);
        plain.SortingLayer = "UI";
        var camera = new SceneObject("Main Camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Size = 2000;
        camera.Transform.Position = new(0, 0, -10);

        // Returns the fastest of 400 frames in milliseconds, as the minimum is least disturbed by
        // other work on the machine.
        double Measure(bool page, bool loop)
        {
            (root.Object.IsActive, plain.Object.IsActive) = (page, loop);
            // These 20 frames are not timed, so the cost of switching the scenes stays out of the
            // result.
            for (int i = 0; i < 20; i++) host.RunFrame(0.016f);
            double best = double.MaxValue;
            for (int i = 0; i < Frames; i++)
            {
                long start = Stopwatch.GetTimestamp();
                host.RunFrame(0.016f);
                best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            return best;
        }

        double empty = Measure(false, false);
        // Run for its side effect: the painter's count read next must come from the page, not from
        // the empty scene.
        Measure(true, false);
        // Whole-number division: 2700 rectangles over 300 widgets would give 9 for each.
        plain.Quads = Painter.Current.QuadCount / Widgets;
        double written = Measure(false, true) - empty, page = Measure(true, false) - empty;
        long before = GC.GetAllocatedBytesForCurrentThread();
        // Runs the page once more between the two readings of allocated bytes, and keeps the
        // faster of both runs.
        page = Math.Min(page, Measure(true, false) - empty);
        long garbage = (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
        Table.Add($"a page of {Widgets} widgets at rest, {plain.Quads} rectangles each", page, 0.1, written, garbage);

        // The list takes the place of the widgets under the same root, so the same switch and the
        // same empty time still apply.
        root.ClearChildren();
        var content = MakeList(root, picture);
        double list = Measure(true, false) - empty, slowest = 0;
        for (int i = 0; i < 100; i++)
        {
            // Moves the content by 33 units before each frame, 3300 in all. Here the maximum is
            // kept, since a single slow frame is what shows as a stutter.
            content.Place += new System.Numerics.Vector2(0, 33);
            long start = Stopwatch.GetTimestamp();
            host.RunFrame(0.016f);
            slowest = Math.Max(slowest, Stopwatch.GetElapsedTime(start).TotalMilliseconds - empty);
        }
        double laidOut = double.MaxValue;
        for (int i = 0; i < 100; i++)
        {
            long start = Stopwatch.GetTimestamp();
            // Called outside a frame, so the empty time is not subtracted here.
            Layout.Now(content);
            laidOut = Math.Min(laidOut, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        Table.Add($"a list of {Rows:N0} rows at rest", list);
        Table.Add("the same, its slowest frame while it scrolls", slowest);
        Table.Add("laying it out again", laidOut);
    }

    static UiRect AddWidget(UiRect parent, Sprite picture, int number)
    {
        // Places widgets in a grid of 20 columns: number 45 is column 5, row 2, so x = 5 * 62 -
        // 600 = -290 and y = 2 * 40 - 300 = -220.
        var rect = new SceneObject("Widget", parent).Add<UiRect>();
        (rect.SizeDelta, rect.Place) = (new(60, 30), new(number % 20 * 62 - 600, number / 20 * 40 - 300));
        var image = rect.Object.Add<Image>();
        (image.Sprite, image.Mode) = (picture, ImageMode.Sliced);
        rect.Object.Add<Button>();
        var label = new SceneObject("Caption", rect).Add<TextLabel>();
        label.Rect.SizeDelta = new(60, 30);
        (label.Size, label.Text, label.Align) = (14, $"No. {number}", Align.Center);
        return rect;
    }

    static UiRect MakeList(UiRect root, Sprite picture)
    {
        var view = new SceneObject("View", root).Add<UiRect>();
        view.SizeDelta = new(400, 600);
        view.Object.Add<RectMask>();
        // Anchored to both upper corners of the view with its pivot at the upper left, so it spans
        // the view's width and grows downwards as the fitter sets its height.
        var content = new SceneObject("Content", view).Add<UiRect>();
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (new(0, 1), new(1, 1), new(0, 1));
        var group = content.Object.Add<VerticalGroup>();
        (group.SizeWidth, group.ExpandWidth) = (true, true);
        content.Object.Add<SizeFitter>().Height = Fit.Preferred;
        view.Object.Add<ScrollView>().Content = content;
        for (int i = 0; i < Rows; i++)
        {
            var row = AddWidget(content, picture, i);
            for (int part = 0; part < 8; part++)
            {
                // AddWidget gives a grid place and a button; both are undone here, leaving eight
                // icons side by side from x = -160 to 120, and one button per row.
                var icon = AddWidget(row, picture, part);
                icon.Place = new(part * 40 - 160, 0);
                icon.Object.Get<Button>()!.Destroy();
            }
        }
        return content;
    }
}
