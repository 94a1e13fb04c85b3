using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Sizes and places what groups and fitters govern.</summary>
public static class Layout
{
    const int Rounds = 3;
    static readonly List<UiRect> Marked = [], Solving = [];

    /// <summary>Counts the passes, so that a size is measured once in each.</summary>
    internal static int Pass { get; private set; }

    internal static void Join(Host host)
    {
        Marked.Clear();
        host.At(FrameStep.Layout, SolveMarked);
    }

    static void SolveMarked()
    {
        Canvas.FitAll();
        for (int round = 0; round < Rounds && Marked.Count > 0; round++)
        {
            Solving.AddRange(Marked);
            Marked.Clear();
            foreach (var rect in Solving) rect.IsMarked = false;
            foreach (var rect in Solving)
                if (!rect.IsDead && rect.Object.IsActiveInScene) Solve(rect, false);
            Solving.Clear();
        }
    }

    /// <summary>Has the groups and fitters around it solved again in the frame's layout step.</summary>
    public static void Mark(UiRect rect)
    {
        UiRect? top = Governs(rect) ? rect : null;
        for (var above = rect.Parent as UiRect; above != null && Governs(above); above = above.Parent as UiRect) top = above;
        if (top == null || top.IsMarked) return;
        top.IsMarked = true;
        Marked.Add(top);
    }

    internal static void MarkAbove(UiRect rect)
    {
        if (rect.Parent is UiRect above) Mark(above);
    }

    internal static void MarkContent(UiRect rect)
    {
        if (Governs(rect)) Mark(rect);
    }

    static bool Governs(UiRect rect) => rect.Arranger != null || rect.Fitter != null;

    /// <summary>Solves everything below a rectangle inside the call.</summary>
    public static void Now(UiRect rect) => Solve(rect, true);

    /// <summary>The width (0) or height (1) that a rectangle would like; nothing is moved.</summary>
    public static float Preferred(UiRect rect, int axis)
    {
        Pass++;
        return Sizes.Of(rect, axis).Preferred;
    }

    /// <summary>First all widths from the top down, then all heights, which depend on them.</summary>
    static void Solve(UiRect rect, bool everything)
    {
        for (int axis = 0; axis < 2; axis++)
        {
            Pass++;
            Solve(rect, axis, everything);
        }
        if (everything) Settle(rect);
    }

    static void Solve(UiRect rect, int axis, bool everything)
    {
        rect.Fitter?.Apply(rect, axis);
        rect.Arranger?.Arrange(rect, axis);
        var children = rect.ChildList;
        for (int i = 0; i < children.Count; i++)
            if (children[i] is UiRect child && child.Object.IsActiveInScene && (everything || Governs(child))) Solve(child, axis, everything);
    }

    static void Settle(UiRect rect)
    {
        if (rect.IsMarked)
        {
            rect.IsMarked = false;
            Marked.Remove(rect);
        }
        foreach (var child in rect.ChildList)
            if (child is UiRect inner) Settle(inner);
    }
}
