using Everglow.Skills;
using Everglow.Staff;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>For the gallery: nodes of the practice world, side by side, without the game.</summary>
[LooksOnly]
public sealed class NodePage : Component
{
    /// <summary>The names of the nodes, from left to right. The first one is selected.</summary>
    public string[] Names = [];
    /// <summary>Values and links: "Damage.Power=3", "Conditional.True>Damage".</summary>
    public string[] Says = [];

    protected override void OnStart()
    {
        var palettes = JObject.Parse(File.ReadAllText(Path.Combine(Gallery.Content!, "Practice/forge.json")));
        CharacterClass.SkillNodes = palettes.Properties().ToDictionary(static it => it.Name, static it => it.Value as JObject);
        var graph = Object.Add<NodeGraph>();
        var made = new Dictionary<string, Node>();
        float x = 0;
        foreach (string name in Names)
        {
            var kind = NodeKind.Find(NodeType.Header, name) ?? NodeKind.Resolve(NodeType.Node, name)!;
            made[name] = graph.Create(kind, new(x, 0));
            x += kind.Width + 80;
        }
        foreach (string say in Says)
        {
            string[] words = say.Split(['.', '=', '>'], 3);
            var row = made[words[0]].GetField(words[1]);
            if (row is ValueComponent value)
            {
                value.SetValue(words[2]);
                if (value.Piece != null) made[words[0]].Plug(value.Piece);
            }
            else if (row is SocketInput input) graph.Connect(input, made[words[2]].Output);
            else graph.Connect(made[words[2]].Input, row as SocketOutput ?? made[words[0]].Output);
        }
        graph.Selection.Select(graph.Nodes[0]);
        var template = Library.Load<Template>("NodesB/TemplateNode")!;
        foreach (var node in graph.Nodes) template.Instantiate(Transform).Get<TemplateNode>()!.Show(node);
    }
}
