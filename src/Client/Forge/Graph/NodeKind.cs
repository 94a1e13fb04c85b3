using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

public enum NodeType { Node, Helper, Conditional, Activator, Header }

/// <summary>A kind of node that the server offers in one of its palettes.</summary>
public sealed class NodeKind
{
    /// <summary>Properties of a stored node or chain that no row may be called.</summary>
    static readonly string[] reserved = ["", "Name", "id", "Next"];
    static readonly NodeType[] PaletteOrder = [NodeType.Node, NodeType.Helper, NodeType.Conditional, NodeType.Activator];

    [PerVisit] static readonly Dictionary<(NodeType, string), NodeKind> known = [];
    [PerVisit] static Dictionary<string, JObject?>? palettes;

    readonly List<NodeLayout> rows = [];

    NodeKind(NodeType type, string name, JArray fields)
    {
        (Type, Name, Title) = (type, name, GetDisplayName(name));
        var all = fields.ToObject<List<NodeLayout>>(Wire.Serializer) ?? [];
        var first = all.FirstOrDefault();
        About = all.Find(static field => field.ComponentType == NodeComponentType.System) ?? new();
        Family = First(About.Family, first?.Family, FallbackFamily(type));
        foreach (var field in all) Take(field);
        var theme = SkillForgeTheme.Instance;
        Width = rows.Exists(IsText) ? theme.nodeWidthLarge : type == NodeType.Header || rows.Count < 3 ? theme.nodeWidthSmall
            : rows.Count > 7 ? theme.nodeWidthLarge : theme.nodeWidthMedium;
        foreach (var row in rows)
        {
            if (string.IsNullOrEmpty(row.ShowIf) || rows.Exists(it => it.Name == row.ShowIf && it.IsYesOrNo)) continue;
            Log.Warning($"SkillForge: \"{row.Name}\" on {Title} shows only when \"{row.ShowIf}\" is true, " +
                "but that is not a bool field here — row left visible");
            row.ShowIf = null;
        }

        isSpecialConditional = type == NodeType.Node && name is "Conditional" or "ConditionalRange";
        Input = type switch
        {
            _ when isSpecialConditional => Flow("@input", NodeComponentType.Helper, "Previous Node"),
            NodeType.Node => Flow("@input", NodeComponentType.System, "Previous Node", first?.Color),
            NodeType.Helper => Flow("@input", NodeComponentType.Helper, "Output", first?.Color),
            _ => null,
        };
        Output = type switch
        {
            _ when isSpecialConditional => null,
            NodeType.Node => Flow("@output", NodeComponentType.System, "Next", first?.Color),
            NodeType.Conditional => Flow("@output", NodeComponentType.Conditional, "Output"),
            NodeType.Activator => Flow("@output", NodeComponentType.Activator, "Output"),
            NodeType.Header => Flow("@output", NodeComponentType.System, "Begin", first?.Color),
            _ => null,
        };
    }

    public NodeType Type { get; }
    public string Name { get; }
    public string Title { get; }
    /// <summary>What the server says about the node itself.</summary>
    public NodeLayout About { get; }
    public string Family { get; }
    public float Width { get; }
    /// <summary>The room for its rows.</summary>
    public float InnerWidth => Width - 2;
    public IReadOnlyList<NodeLayout> Rows => rows;
    /// <summary>Whether the server knows kinds of rows that this client does not.</summary>
    public bool hasUnknownComponents { get; private set; }
    /// <summary>Whether its chain goes on in its branches only.</summary>
    public bool isSpecialConditional { get; }
    /// <summary>What may follow it.</summary>
    public string[] NextAccepts => About.Accepts;
    /// <summary>The plugs in the title, which lead from node to node.</summary>
    internal NodeLayout? Input { get; }
    internal NodeLayout? Output { get; }

    /// <summary>All kinds in the palette of a type.</summary>
    public static IEnumerable<NodeKind> All(NodeType type) =>
        CharacterClass.SkillNodes?.GetValueOrDefault(PaletteOf(type))?.Properties()
            .Select(it => Find(type, it.Name)).OfType<NodeKind>() ?? [];

    public static NodeKind? Find(NodeType type, string name)
    {
        if (palettes != CharacterClass.SkillNodes)
        {
            known.Clear();
            palettes = CharacterClass.SkillNodes;
        }
        if (known.TryGetValue((type, name), out var kind)) return kind;
        if (palettes?.GetValueOrDefault(PaletteOf(type))?[name] is not JArray fields) return null;
        return known[(type, name)] = new(type, name, fields);
    }

    /// <summary>Finds a kind by its name, first where it should be, then in the other palettes.</summary>
    public static NodeKind? ResolvePalette(NodeType type, string name) =>
        Find(type, name) ?? PaletteOrder.Select(other => Find(other, name)).FirstOrDefault(static kind => kind != null);

    static string PaletteOf(NodeType type) => type switch
    {
        NodeType.Node => "nodes",
        NodeType.Helper => "helpers",
        NodeType.Conditional => "conditionals",
        NodeType.Activator => "activators",
        _ => "headers",
    };

    /// <summary>Puts spaces between the words of a name: "PlayerAnimation" becomes "Player Animation".</summary>
    public static string GetDisplayName(string name)
    {
        if (name.Length < 6) return name;
        var text = new System.Text.StringBuilder(name.Length + 4);
        for (int i = 0; i < name.Length; i++)
        {
            text.Append(name[i]);
            bool isWordNext = i + 1 < name.Length && char.IsUpper(name[i + 1]) &&
                (!char.IsUpper(name[i]) || i + 2 < name.Length && char.IsLower(name[i + 2]));
            if (isWordNext) text.Append(' ');
        }
        return text.ToString();
    }

    static string FallbackFamily(NodeType type) => type switch
    {
        NodeType.Helper => "Helpers",
        NodeType.Conditional => "Timing",
        NodeType.Activator => "Auras",
        _ => "Start",
    };

    static string First(params ReadOnlySpan<string?> names)
    {
        foreach (string? name in names)
            if (!string.IsNullOrEmpty(name)) return name;
        return "";
    }

    NodeLayout Flow(string name, NodeComponentType type, string label, string? color = null) =>
        new() { Name = name, ComponentType = type, NameOverride = label, Color = color, Accepts = name == "@output" ? NextAccepts : [] };

    static bool IsText(NodeLayout field) => field is { ComponentType: NodeComponentType.InputField, ReturnType: NodeReturnType.String };

    void Take(NodeLayout field)
    {
        switch (field.ComponentType)
        {
            case NodeComponentType.Label or NodeComponentType.System:
            case NodeComponentType.InputButton when field.ReturnType is NodeReturnType.Float or NodeReturnType.Integer:
            case NodeComponentType.InputField when field.ReturnType == NodeReturnType.Boolean:
                return;
        }
        if (!Enum.IsDefined(field.ComponentType))
        {
            hasUnknownComponents = true;
            Log.Warning($"SkillForge: unknown component type {(int)field.ComponentType} for \"{field.Name}\" on {Name} " +
                "— field hidden, saving disabled until the client is updated");
        }
        else if (reserved.Contains(field.Name) || rows.Exists(row => row.Name == field.Name))
            Log.Warning($"""SkillForge: {Name} has a second field "{field.Name}", or one that may not be called so — field hidden""");
        else rows.Add(field);
    }
}
