using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Options;

/// <summary>Shows the value of a slider as a percentage.</summary>
public sealed class SliderPercent : Component
{
    [Required] public Slider slider = null!;
    [Required] public TextLabel label = null!;

    int shown = -1;

    protected override void OnUpdate()
    {
        int percent = Num.Round(slider.Value * 100);
        if (percent == shown) return;
        shown = percent;
        label.Text = $"{percent} %";
    }
}
