using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>A stat as a bar, out of the most that the level allows.</summary>
public sealed class StatLine : Component
{
    [Required] public TextLabel text = null!;
    [Required] public Image bar = null!;

    public void Show(int value, int max)
    {
        text.Text = $"<color=#FFFFFF>{value}</color> / <color=#FFFFFF>{max}</color>";
        bar.FillAmount = max == 0 ? 0 : (float)value / max;
    }
}
