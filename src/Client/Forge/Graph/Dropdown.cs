using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>A value that staff choose from a list. One that may be unset has a choice for that.</summary>
public sealed class Dropdown : ValueComponent
{
    internal Dropdown(Node owner, NodeLayout layout) : base(owner, layout, layout.Options, layout.Options.FirstOrDefault()) { }

    public override void OnCellClick(ValueCell box, PointerButton button)
    {
        if (button == PointerButton.Left) Owner.Graph.Editors?.BeginEdit(this, (UiRect)box.Transform, false);
    }
}
