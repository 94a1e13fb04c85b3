using System.Diagnostics;
using System.Numerics;
using Everglow.Engine.Scene;
using Everglow.Forge;
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Benchmarks;

/// <summary>A very large skill in the skill forge.</summary>
static class ForgeBenchmark
{
    const int Nodes = 200, Links = 300, Times = 20;

    const string Damage = """
        [{ComponentType: 7}, {Name: 'Target', ComponentType: 8, Options: ['Self', 'Hostile']},
         {Name: 'Percent', ComponentType: 1, ReturnType: 1}, {Name: 'Slot', ComponentType: 1, ReturnType: 2},
         {Name: 'Immediate', ComponentType: 0, ReturnType: 3}, {Name: 'Races', ComponentType: 1},
         {Name: 'Each', ComponentType: 9}, {Name: 'Amount', ComponentType: 3}]
        """;

    public static void Run()
    {
        var host = new Host(HostOptions.Headless);
        CharacterClass.SkillNodes = new()
        {
            ["headers"] = new() { ["Index"] = new JArray() },
            ["nodes"] = new() { ["Damage"] = JArray.Parse(Damage) },
        };
        var graph = new SceneObject("Graph").Add<NodeGraph>();
        Fill(graph);
        var (data, layout) = graph.Export();
        Measure("opens", () => graph.LoadData(data, layout));
        Measure("goes a step back", graph.History.Undo, () =>
        {
            graph.Nodes[5].Position += new Vector2(1, 0);
            graph.NotifyEdited();
            host.RunFrame(0.016f);
        });
    }

    static void Fill(NodeGraph graph)
    {
        var last = graph.Create(NodeKind.Find(NodeType.Header, "Index")!, default);
        for (int i = 1; i < Nodes; i++)
        {
            var next = graph.Create(NodeKind.Find(NodeType.Node, "Damage")!, new(i % 20 * 400, i / 20 * -400));
            graph.Connect(next.Input, last.Output);
            last = next;
        }
        for (int i = 1; graph.AllConnections.Count < Links; i++)
            graph.Connect(graph.Nodes[^i].Input, (SocketOutput)graph.Nodes[i].GetField("Each")!);
    }

    static void Measure(string what, Action work, Action? prepare = null)
    {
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
        Table.Add($"a graph of {Nodes} nodes and {Links} links {what}", first, 100);
        Table.Add("the same again", usual, 100);
    }
}
