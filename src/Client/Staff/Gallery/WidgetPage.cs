using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Staff;

/// <summary>Says what each widget of the sample page tells, and fills its long list.</summary>
public sealed class WidgetPage : Component
{
    const int RowCount = 1000;

    [Required] public TextLabel? Said;
    [Required] public UiRect? List;

    int clicks;

    protected override void OnCreated()
    {
        var row = Library.Load<Template>("UI/Kit/Text");
        for (int i = 1; i <= RowCount && row != null; i++) row.Instantiate(List).Get<TextLabel>()!.Text = $"Row {i}";
    }

    void Say(string text) => Said!.Text = text;

    [Bindable] public void SayClicked() => Say($"clicked {++clicks}");
    [Bindable] public void SaySwitched(bool isOn) => Say(isOn ? "on" : "off");
    [Bindable] public void SayMoved(float value) => Say($"moved to {value:0}");
    [Bindable] public void SayChosen(int choice) => Say($"chose {choice}");
    [Bindable] public void SayTyped(string text) => Say($"typed '{text}'");
}
