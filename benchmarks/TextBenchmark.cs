/*
 * Creates 500 labels, then draws them from a single drawable that times its own Draw, so the
 * reported time leaves out the rest of the frame. IsPlain switches the same page to one bare quad
 * per glyph for comparison. At the end each label's text is changed and updated at once to get the
 * cost of a change.
 */
using System.Diagnostics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Benchmarks;

/// <summary>Five hundred lines of text, compared with a plain loop that writes as many quads.</summary>
static class TextBenchmark
{
    const int Lines = 500, Frames = 100;

    sealed class TextPage : Drawable
    {
        public readonly List<TextLabel> Labels = [];
        public bool IsPlain;
        public double Best = double.MaxValue;

        public override void Draw(Painter painter)
        {
            long start = Stopwatch.GetTimestamp();
            if (IsPlain) DrawPlain(painter);
            else
                foreach (var label in Labels) label.Draw(painter, Color.White);
            Best = Math.Min(Best, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        /// <summary>
        /// Letters are 8 units apart here, so glyph 5 starts at 40; only the number of quads
        /// follows the real text.
        /// </summary>
        void DrawPlain(Painter painter)
        {
            foreach (var label in Labels)
            {
                ref readonly var place = ref label.Rect.World;
                for (int i = 0; i < label.Layout.Glyphs.Length; i++)
                    painter.Quad(place, new(i * 8, 0, 8, 12), Texture.White, new(0, 0, 1, 1), uint.MaxValue);
            }
        }
    }

    public static void Run()
    {
        Library.MountGame();
        var host = new Host(HostOptions.Offscreen);
        var camera = new SceneObject("Main Camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Transform.Position = new(0, 0, -10);
        camera.Size = 360;
        var page = new SceneObject("Page").Add<TextPage>();
        int letters = 0;
        for (int i = 0; i < Lines; i++)
        {
            // Even lines are placed at x = -250 and odd ones at 250, with y rising from -250 to
            // 249.
            var rect = new SceneObject("Line").Add<UiRect>();
            (rect.SizeDelta, rect.WorldPosition) = (new(500, 20), new(i % 2 * 500 - 250, i - 250, 0));
            var label = rect.Object.Add<TextLabel>();
            (label.Size, label.Text) = (14, $"[{i:000}] <color=#FFC65C>Somebody</color>: a line of chat that is as long as most");
            letters += label.Layout.Glyphs.Length;
            page.Labels.Add(label);
        }

        // Best is reset here and then holds the fastest draw of the 100 frames.
        double Measure(bool isPlain)
        {
            (page.IsPlain, page.Best) = (isPlain, double.MaxValue);
            for (int i = 0; i < Frames; i++) host.RunFrame(0.016f);
            return page.Best;
        }

        double plain = Measure(true), text = Measure(false);
        // Counted on the second text run, so what the first one allocates just once is left out.
        // It covers whole frames, not only Draw.
        long before = GC.GetAllocatedBytesForCurrentThread();
        text = Math.Min(text, Measure(false));
        long garbage = (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
        plain = Math.Min(plain, Measure(true));
        long start = Stopwatch.GetTimestamp();
        foreach (var label in page.Labels)
        {
            // The time includes building the longer string.
            label.Text += "!";
            label.UpdateNow();
        }
        double laidOut = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        Table.Add($"{Lines} lines of text, {letters:N0} letters", text, 0.6, plain, garbage);
        Table.Add("changing a line", laidOut / Lines);
    }
}
