/*
 * Fills the list with the numbers from 1 to 1000 on creation. The bindable methods all report
 * through Say, so the label holds only the latest event.
 */
using Everglow.Engine.Text;
using Everglow.Ui;

namespace Everglow.Staff;

/// <summary>Shows the events of each widget on the sample page, and fills its long list.</summary>
public sealed class WidgetPage : Component
{
    const int RowCount = 1000;

    [Required] public TextLabel? Said;
    [Required] public RowList? List;

    int clicks;

    /// <summary>
    /// The callback writes one number into one row, whose object must carry a TextLabel.
    /// </summary>
    protected override void OnCreated() =>
        List!.Show([.. Enumerable.Range(1, RowCount)], static (row, number) => row.Get<TextLabel>()!.Text = $"Row {number}");

    void Say(string text) => Said!.Text = text;

    [Bindable] public void SayClicked() => Say($"clicked {++clicks}");
    [Bindable] public void SaySwitched(bool isOn) => Say(isOn ? "on" : "off");
    [Bindable] public void SayMoved(float value) => Say($"moved to {value:0}");
    [Bindable] public void SayChosen(int choice) => Say($"chose {choice}");
    [Bindable] public void SayTyped(string text) => Say($"typed '{text}'");
}
