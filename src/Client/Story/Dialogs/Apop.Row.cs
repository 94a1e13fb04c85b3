namespace Everglow.Story;

// The row of panels. It leaves the speaker's face free, also on narrow screens.
public sealed partial class Apop
{
    const float Margin = 50, WindowBandSpacing = 85;

    /// <summary>Where the speaker stands in the width of the screen, and how far he reaches to the right from there.</summary>
    public float speakerAt = 0.17f, speakerReach = 330;

    (int Panels, float Width) arranged;
    /// <summary>How many panels the player has opened.</summary>
    int opened;

    /// <summary>Shows as many panels as have room beside the speaker, the newest first; the others return when one closes.</summary>
    void ArrangePanels()
    {
        if (!WindowBand.IsAlive() || arranged == (WindowBand.Children.Count, WindowBand.Size.X)) return;
        arranged = (WindowBand.Children.Count, WindowBand.Size.X);
        var open = Panels();
        float screen = WindowBand.Size.X, left = screen * speakerAt + speakerReach, row = 0;
        foreach (var panel in open.OrderByDescending(static panel => panel.Rank))
        {
            float longer = row + panel.Width + (row > 0 ? WindowBandSpacing : 0);
            bool fits = row == 0 || longer <= screen - Margin - left;
            panel.Fold(!fits);
            if (fits) row = longer;
        }
        // A single panel stands in the middle.
        float free = open.Count == 1 ? (screen - row) / 2 : float.PositiveInfinity;
        WindowBand.Place = WindowBand.Place with { X = Math.Clamp(left - free, 0, MathF.Max(free - Margin, 0)) };
    }
}
