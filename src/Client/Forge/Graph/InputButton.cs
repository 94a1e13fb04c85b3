using Everglow.Engine.Ui;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>A value that goes on to the next one with each click: a yes or no, or one of a few texts.</summary>
public sealed class InputButton : ValueComponent
{
    static readonly string[] boolOptions = ["false", "true"];

    internal InputButton(Node owner, NodeLayout layout) : this(owner, layout, layout.IsYesOrNo ? boolOptions : layout.Options) { }

    InputButton(Node owner, NodeLayout layout, string[] options) : base(owner, layout, options, options.FirstOrDefault()) { }

    public bool IsYesOrNo => Layout.IsYesOrNo;

    public override void OnCellClick(ValueCell box, PointerButton button)
    {
        if (button == PointerButton.Left) OnButtonClick();
        else if (button == PointerButton.Right) OnRightClick();
    }

    public void OnButtonClick()
    {
        if (Options.Length > 0) SetValue(Options[(Array.IndexOf(Options, Value) + 1) % Options.Length]);
    }

    private protected override JToken? ToStored() => IsYesOrNo ? Value == "true" : base.ToStored();
}
