/*
 * Shows the slider's value once on creation and again at each change, so the label is right even
 * before anybody moves the slider.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Staff;

/// <summary>Writes a slider's value beside it.</summary>
public sealed class SliderNumber : Component
{
    [Required] public Slider? Slider;
    [Required] public TextLabel? Label;
    public string Format = "0.00";

    protected override void OnCreated()
    {
        Slider!.Changed.Add(Show);
        Show(Slider.Value);
    }

    void Show(float value) => Label!.Text = value.ToString(Format);
}
