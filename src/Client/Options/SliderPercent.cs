using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Options;

/// <summary>Shows the value of a slider as a percentage.</summary>
public sealed class SliderPercent : Component
{
    [Required] public Slider slider = null!;
    [Required] public TextLabel label = null!;
    /// <summary>The value that counts as 100 %.</summary>
    public float whole = 1;

    int shown = -1;

    protected override void OnUpdate()
    {
        int percent = Num.Round(slider.Value / whole * 100);
        if (percent == shown) return;
        shown = percent;
        label.Text = $"{percent} %";
    }
}
