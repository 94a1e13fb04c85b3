using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Adds a node to the graph. Under the pointer it explains itself.</summary>
public sealed class PaletteEntry : Component, IPointerEnter, IPointerExit
{
    public NodePalette palette = null!;
    [Required] public Button button = null!;
    [Required] public TextLabel text = null!;
    [Required] public Image square = null!;

    public NodeKind Kind { get; private set; } = null!;

    protected override void OnCreated() => button.Clicked.Add(() => palette.Add(Kind));

    public void Show(NodeKind kind)
    {
        Kind = kind;
        (Object.Name, text.Text) = (kind.Name, kind.Title);
        square.Color = SkillForgeTheme.Family(kind.Family);
    }

    public void OnPointerEnter(PointerEvent e) => palette.ShowTip(Kind);
    public void OnPointerExit(PointerEvent e) => palette.HideTip();
}
