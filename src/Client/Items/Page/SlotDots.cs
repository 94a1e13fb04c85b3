/*
 * Shows the use of slots as a row of dots and, if there is a label, as numbers.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Items;

/// <summary>Shows how many slots are used, with a dot for each.</summary>
[ForArchives]
public sealed class SlotDots : Component
{
    [Required] public Image[] dots = [];
    [Required] public Sprite? filled, hollow;
    public TextLabel? label;

    /// <summary>
    /// With five dots, Set(2, 3) shows three and fills the first two. A max above the number of
    /// dots shows in the label only.
    /// </summary>
    public void Set(int used, int max)
    {
        if (label != null) label.Text = $"<color=white>{used} / {max}</color> Slots";
        for (int i = 0; i < dots.Length; i++)
        {
            dots[i].Object.IsActive = i < max;
            dots[i].Sprite = i < used ? filled : hollow;
        }
    }
}
