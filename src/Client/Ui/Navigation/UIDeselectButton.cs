using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Lets a template clear the selection.</summary>
public sealed class UIDeselectButton : Component
{
    [Bindable] public void Deselect() => UiEvents.Selected = null;
}
