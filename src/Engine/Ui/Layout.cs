using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Sizes and places what groups and fitters govern.</summary>
public static class Layout
{
    internal static void Join(Host host) { }
    public static void Now(UiRect rect) { }
    /// <summary>Has the groups above solved again in the frame's layout step.</summary>
    public static void Mark(UiRect rect) { }
    public static float Preferred(UiRect rect, int axis) => 0;
}
