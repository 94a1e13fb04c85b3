/*
 * Writes two templates to a temporary folder, mounts it, and times three ways of getting the same
 * number of objects: instantiating the template, cloning an instance of it, and building them by
 * hand. The hand-built time is the plain loop in both rows. Tree and Make must stay alike in
 * object count and in the members they set, or the ratios lose their meaning.
 */
using System.Diagnostics;
using System.Numerics;
using System.Text;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;

namespace Everglow.Benchmarks;

/// <summary>Instantiating a list row and a large window, compared with creating the same objects in code.</summary>
static class TemplateBenchmark
{
    /// <summary>
    /// Both counts include the root, so a row has 14 parts and a window 399.
    /// </summary>
    const int RowObjects = 15, WindowObjects = 400;

    /// <summary>
    /// Tree names members of this class as attributes, so renaming one means changing the text
    /// there too.
    /// </summary>
    public sealed class Plate : Component
    {
        public Color Color { get; set; }
        public string Text { get; set; } = "";
        public float Size { get; set; }
        public bool Wraps { get; set; }
        public Vector4 Padding;
        public int Order;
        public Plate? Next;
    }

    public static void Run()
    {
        string folder = Directory.CreateTempSubdirectory("everglow").FullName;
        try
        {
            File.WriteAllText(Path.Combine(folder, "Row.xml"), Tree(RowObjects));
            File.WriteAllText(Path.Combine(folder, "Window.xml"), Tree(WindowObjects));
            Library.Mount(folder);
            _ = new Host(HostOptions.Headless);
            foreach (var (name, count) in new[] { ("Row", RowObjects), ("Window", WindowObjects) })
            {
                var template = Library.Load<Template>(name)!;
                // Stays alive through the measurements, since each clone is taken from it.
                var model = template.Instantiate();
                double byHand = Measure(count, () => Make(count));
                double copied = Measure(count, () => template.Instantiate());
                double cloned = Measure(count, () => model.Clone());
                Table.Add($"a template of {count} objects", copied, 0, byHand);
                Table.Add("a copy of what it made", cloned, 0, byHand);
            }
        }
        finally
        {
            Library.Unmount(folder);
            Directory.Delete(folder, true);
        }
    }

    static string Tree(int objects)
    {
        // Names repeat every 20 parts but ids do not: part 21 is Part1 with id p21. Next points to
        // the part's own id, just as Make sets it to the plate itself.
        var text = new StringBuilder("<Object anchor='center' size='400 40'>");
        for (int i = 1; i < objects; i++)
            text.Append($"<Object name='Part{i % 20}' id='p{i}' anchor='top-left' at='{i} 2' size='30 40'><Plate Color='#ff8040' "
                + $"Text='Some text' Size='22' Wraps='true' Padding='1 2 3 4' Order='{i}' Next='#p{i}'/></Object>");
        return text.Append("</Object>").ToString();
    }

    static SceneObject Make(int objects)
    {
        var root = new SceneObject("Row");
        root.Add<UiRect>();
        for (int i = 1; i < objects; i++)
        {
            var part = new SceneObject("Part", root.Transform);
            var rect = part.Add<UiRect>();
            (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (new(0, 1), new(0, 1), new(0, 1));
            (rect.SizeDelta, rect.Place) = (new(30, 40), new(i, 2));
            var plate = part.Add<Plate>();
            (plate.Color, plate.Text, plate.Size, plate.Wraps) = (Color.White, "Some text", 22, true);
            (plate.Padding, plate.Order, plate.Next) = (new(1, 2, 3, 4), i, plate);
        }
        return root;
    }

    static double Measure(int objects, Func<SceneObject> make)
    {
        // Keeps each round near 20,000 objects: 1333 rows of 15, or 50 windows of 400.
        int count = 20000 / objects;
        double best = double.MaxValue;
        for (int round = 0; round < 20; round++)
        {
            var made = new List<SceneObject>(count);
            long start = Stopwatch.GetTimestamp();
            for (int i = 0; i < count; i++) made.Add(make());
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds / count);
            // Destroying is outside the timed section and keeps the copies from piling up over the
            // 20 rounds.
            for (int i = made.Count - 1; i >= 0; i--) made[i].DestroyNow();
        }
        return best;
    }
}
