using Everglow.Engine.Text;

namespace Everglow.Forge;

/// <summary>Shows a value with its label.</summary>
public sealed class ValueRowView : RowView
{
    [Required] public TextLabel label = null!, value = null!;

    public override void Show(NodeComponent row)
    {
        var it = (ValueComponent)row;
        label.Text = it.Label;
        value.Text = it.IsNull ? it.NullDisplay : it.Value;
    }
}
