using Everglow.Skills;
using Everglow.Staff;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>For the gallery: a graph of the practice world's nodes, without the game.</summary>
[LooksOnly]
public sealed class NodePage : Component
{
    [Required] public NodeGraph graph = null!;
    /// <summary>The kinds of its nodes, each once.</summary>
    public string[] Names = [];
    /// <summary>Values and links: "Damage.Power=3", "Conditional.True>Damage", "Damage.Next>Aura".</summary>
    public string[] Says = [];
    /// <summary>Whether all nodes are in view.</summary>
    public bool IsFitted;
    /// <summary>The selected node, in the middle.</summary>
    public string? Chosen;
    /// <summary>An output that a link is being dragged from.</summary>
    public string? DragsFrom;

    readonly Dictionary<string, Node> made = [];

    protected override void OnStart()
    {
        var palettes = JObject.Parse(File.ReadAllText(Path.Combine(Gallery.Content!, "Practice/forge.json")));
        CharacterClass.SkillNodes = palettes.Properties().ToDictionary(static it => it.Name, static it => it.Value as JObject);
        foreach (string name in Names)
            made[name] = graph.Create(NodeKind.Find(NodeType.Header, name) ?? NodeKind.ResolvePalette(NodeType.Node, name)!, default);
        foreach (string say in Says) Say(say.Split(['.', '=', '>'], 3));
        graph.Organize();
        if (IsFitted) graph.FitToScreen();
        else graph.FrameNode(made[Chosen ?? Names[0]]);
        if (Chosen != null) graph.Selection.Select(made[Chosen]);
        if (DragsFrom?.Split('.') is [var from, var plug])
            graph.Signals.OnOutputSocketDragStartEvent.Raise((SocketOutput)made[from].GetField(plug)!);
    }

    void Say(string[] words)
    {
        var node = made[words[0]];
        var row = node.GetField(words[1]);
        if (row is ValueComponent value)
        {
            value.SetValue(words[2]);
            if (value.Piece != null) node.Plug(value.Piece);
        }
        else if (row is SocketInput input) graph.Connect(input, made[words[2]].Output);
        else graph.Connect(made[words[2]].Input, row as SocketOutput ?? node.Output);
    }
}
