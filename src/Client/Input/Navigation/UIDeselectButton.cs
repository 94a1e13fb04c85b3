using Everglow.Engine.Ui;

namespace Everglow.Input;

/// <summary>Lets a template clear the selection.</summary>
public sealed class UIDeselectButton : Component
{
    [Bindable] public void Deselect() => UiEvents.Selected = null;
}
