/*
 * Builds a graph of 200 nodes in the skill forge and times opening it, undoing an edit, and
 * running frames while it is moved, zoomed or has a node dragged. Run supplies the node
 * definitions, a camera and a canvas before it creates the graph view, and Fill then adds nodes
 * and links. Measure handles single actions and reports the first and the best time; MeasureFrames
 * handles continuous ones and also reports allocations.
 */
using System.Diagnostics;
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Forge;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Benchmarks;

/// <summary>A very large skill in the skill forge.</summary>
static class ForgeBenchmark
{
    const int Nodes = 200, Links = 300, Times = 20;

    /// <summary>
    /// Unquoted names and single quotes are not strict JSON, but Json.NET reads them. Fill looks up
    /// the field Each by name, so it must stay.
    /// </summary>
    const string Damage = """
        [{ComponentType: 7}, {Name: 'Target', ComponentType: 8, Options: ['Self', 'Hostile']},
         {Name: 'Percent', ComponentType: 1, ReturnType: 1}, {Name: 'Slot', ComponentType: 1, ReturnType: 2},
         {Name: 'Immediate', ComponentType: 0, ReturnType: 3}, {Name: 'Races', ComponentType: 1},
         {Name: 'Each', ComponentType: 9}, {Name: 'Amount', ComponentType: 3}]
        """;

    public static void Run()
    {
        Library.MountGame();
        var host = new Host(HostOptions.Offscreen);
        CharacterClass.SkillNodes = new()
        {
            ["headers"] = new() { ["Index"] = new JArray() },
            ["nodes"] = new() { ["Damage"] = JArray.Parse(Damage) },
        };
        var camera = new SceneObject("Main Camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Transform.Position = new(0, 0, -10);
        var page = new SceneObject("Page").Add<Canvas>();
        page.Mode = CanvasMode.Overlay;
        var graph = Library.Load<Template>("UI/Forge/GraphView")!.Instantiate(page.Transform).Get<NodeGraph>()!;
        host.RunFrame(0.016f);
        Fill(graph);
        var (data, layout) = graph.Export();
        Measure("opens", () =>
        {
            graph.LoadData(data, layout);
            host.RunFrame(0.016f);
        });
        // Each undo needs an edit to take back, so the second action moves a node and reports it
        // before the clock starts.
        Measure("goes a step back", () =>
        {
            graph.History.Undo();
            host.RunFrame(0.016f);
        }, () =>
        {
            graph.Nodes[5].Position += new Vector2(1, 0);
            graph.NotifyEdited();
            host.RunFrame(0.016f);
        });
        graph.FrameContent();
        // Over 400 frames the point goes from (0, -4000) to (7980, -10), across the grid that Fill
        // lays out.
        MeasureFrames(host, "moves", frame => graph.ShowPoint(new(frame * 20 % 8000, frame * 10 % 4000 - 4000)));
        // Twenty steps one way are followed by twenty the other way, so the zoom does not drift
        // off.
        MeasureFrames(host, "zooms", frame => graph.StepZoom(frame / 20 % 2 == 0 ? -0.05f : 0.05f));
        graph.FitToScreen();
        // The node moves by -1 on even frames and +1 on odd ones, so it stays near its place.
        MeasureFrames(host, "is seen from afar and a node is dragged",
            frame => graph.Nodes[50].Position += new Vector2(frame % 2 * 2 - 1, 0));
    }

    static void MeasureFrames(Host host, string what, Action<int> work)
    {
        const int frames = 400;
        // An untimed pass over the same frames, as a warm-up.
        for (int i = 0; i < frames; i++) Frame(i);
        double[] times = new double[frames];
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < frames; i++) times[i] = Frame(i);
        long garbage = (GC.GetAllocatedBytesForCurrentThread() - before) / frames;
        Array.Sort(times);
        // After sorting, entry 100 of 400 is the lower quartile, so frames slowed by other
        // programs hardly affect it.
        Table.Add($"a frame while it {what}", times[frames / 4], 1.2, 0, garbage);

        double Frame(int frame)
        {
            long start = Stopwatch.GetTimestamp();
            work(frame);
            host.RunFrame(0.016f);
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }

    static void Fill(NodeGraph graph)
    {
        var last = graph.Create(NodeKind.Find(NodeType.Header, "Index")!, default);
        for (int i = 1; i < Nodes; i++)
        {
            // Twenty nodes to a row, with rows going down: node 45 lies at (2000, -800).
            var next = graph.Create(NodeKind.Find(NodeType.Node, "Damage")!, new(i % 20 * 400, i / 20 * -400));
            graph.Connect(next.Input, last.Output);
            last = next;
        }
        // The chain above makes only 199 calls to Connect, so the rest is linked here, from early
        // nodes to late ones. The condition counts existing connections, so a call that adds none
        // just moves on to the next pair.
        for (int i = 1; graph.AllConnections.Count < Links; i++)
            graph.Connect(graph.Nodes[^i].Input, (SocketOutput)graph.Nodes[i].GetField("Each")!);
    }

    static void Measure(string what, Action work, Action? prepare = null)
    {
        // The first run includes loading and compiling; the minimum shows what remains after that.
        double first = 0, usual = double.MaxValue;
        for (int i = 0; i < Times; i++)
        {
            prepare?.Invoke();
            var watch = Stopwatch.StartNew();
            work();
            double time = watch.Elapsed.TotalMilliseconds;
            if (i == 0) first = time;
            usual = Math.Min(usual, time);
        }
        Table.Add($"a graph of {Nodes} nodes and {Links} links {what}", first, 75);
        Table.Add("the same again", usual, 15);
    }
}
