namespace Everglow.Story;

// The row of panels. It leaves the speaker's face free, also on narrow screens.
public sealed partial class Apop
{
    const float Margin = 50, Spacing = 85;

    /// <summary>Where the speaker stands in the width of the screen, and how far he reaches to the right from there.</summary>
    public float speakerAt = 0.17f, speakerReach = 330;

    (int Panels, float Width) arranged;

    /// <summary>Shows only the newest panel where several have no room beside the speaker; the others return when it closes.</summary>
    void ArrangePanels()
    {
        if (!WindowBand.IsAlive() || arranged == (WindowBand.Children.Count, WindowBand.Size.X)) return;
        arranged = (WindowBand.Children.Count, WindowBand.Size.X);
        var open = Panels();
        float screen = WindowBand.Size.X, left = screen * speakerAt + speakerReach, row = open.Sum(static panel => panel.Width + Spacing) - Spacing;
        bool isTight = open.Count > 1 && row > screen - Margin - left;
        for (int i = 0; i < open.Count; i++) open[i].Fold(isTight && i < open.Count - 1);
        // A single panel stands in the middle.
        float free = open.Count == 1 ? (screen - row) / 2 : float.PositiveInfinity;
        WindowBand.Place = WindowBand.Place with { X = Math.Clamp(left - free, 0, MathF.Max(free - Margin, 0)) };
    }
}
