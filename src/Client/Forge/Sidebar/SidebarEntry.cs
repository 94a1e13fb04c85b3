using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Adds a node to the graph. Under the pointer it explains itself.</summary>
public sealed class SidebarEntry : Component
{
    [Required] public Button button = null!;
    [Required] public TextLabel text = null!;
    [Required] public Image square = null!;
    [Required] public SidebarTooltip tooltip = null!;

    public NodeKind Kind { get; private set; } = null!;

    protected override void OnCreated() => button.Clicked.Add(() => Object.GetAbove<NodePalette>()!.Add(Kind));

    public void Show(NodeKind kind)
    {
        Kind = kind;
        (Object.Name, text.Text) = (kind.Name, kind.Title);
        square.Color = SkillForgeTheme.Family(kind.Family);
        (tooltip.Title, tooltip.Text) = (kind.Title, GetNodeDescription(kind));
    }

    /// <summary>What the server says about a kind of node, or else about its fields.</summary>
    static string GetNodeDescription(NodeKind kind)
    {
        if (kind.About.Description is { Length: > 0 } about) return about;
        about = string.Join('\n', kind.Rows.Select(static row => row.Description).Where(static text => !string.IsNullOrEmpty(text)));
        return about == "" ? $"Add a {kind.Title} node" : about;
    }
}
