using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Computes the size and position of rectangles in layout groups and fitters.</summary>
public static class Layout
{
    const int Rounds = 3;
    static readonly List<UiRect> Marked = [], Solving = [];

    /// <summary>The rectangle that the layout is changing, whose new size must not trigger the layout again.</summary>
    static UiRect? writing;

    /// <summary>Number of the current layout pass; sizes are cached for one pass.</summary>
    internal static int Pass { get; private set; }

    internal static void Join(Host host)
    {
        Marked.Clear();
        Solving.Clear();
        writing = null;
        Screen.Resized.Add(Canvas.FitAll);
        host.At(FrameStep.Layout, SolveMarked);
    }

    static void SolveMarked()
    {
        Canvas.FindCameras();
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

    /// <summary>Schedules a layout of the groups and fitters around a rectangle for this frame.</summary>
    public static void Mark(UiRect rect)
    {
        rect.LookChanged();
        var top = Governs(rect) ? rect : null;
        for (var above = rect.Parent as UiRect; above != null && Governs(above); above = above.Parent as UiRect) top = above;
        if (top == null || top.IsMarked) return;
        top.IsMarked = true;
        Marked.Add(top);
    }

    internal static void MarkAbove(UiRect rect)
    {
        if (rect.Parent is UiRect above) MarkContent(above);
    }

    internal static void MarkContent(UiRect rect)
    {
        if (Governs(rect)) Mark(rect);
    }

    internal static void MarkResized(UiRect rect)
    {
        if (rect != writing) Mark(rect);
    }

    static bool Governs(UiRect rect) => rect.Arranger != null || rect.Fitter != null;

    /// <summary>Updates the layout of everything below a rectangle at once.</summary>
    public static void Now(UiRect rect)
    {
        Solve(rect, true);
        Settle(rect);
    }

    /// <summary>The preferred width (0) or height (1) of a rectangle; nothing is moved.</summary>
    public static float Preferred(UiRect rect, int axis)
    {
        Pass++;
        return Sizes.Of(rect, axis).Preferred;
    }

    /// <summary>First all widths, then all heights, because heights depend on widths.</summary>
    static void Solve(UiRect rect, bool everything)
    {
        for (int axis = 0; axis < 2; axis++)
        {
            Pass++;
            FitUpward(rect, axis, everything);
            ArrangeDownward(rect, axis, everything);
        }
    }

    // Groups use the current size of children that they do not resize, so fitters on these must run first.
    static void FitUpward(UiRect rect, int axis, bool everything)
    {
        var children = rect.ChildList;
        for (int i = 0; i < children.Count; i++)
            if (IsPart(children[i], everything, out var child)) FitUpward(child, axis, everything);
        if (rect.Fitter is not { } fitter) return;
        bool isSizedAbove = rect.Parent is UiRect { Arranger: { } group } && group.SetsSize(axis)
            && rect.LayoutElement is not { Ignore: true };
        if (!isSizedAbove) fitter.Apply(rect, axis);
    }

    static void ArrangeDownward(UiRect rect, int axis, bool everything)
    {
        rect.Arranger?.Arrange(rect, axis);
        var children = rect.ChildList;
        for (int i = 0; i < children.Count; i++)
            if (IsPart(children[i], everything, out var child)) ArrangeDownward(child, axis, everything);
    }

    static bool IsPart(Transform child, bool everything, out UiRect rect)
    {
        rect = (child as UiRect)!;
        return rect != null && child.Object.IsActive && (everything || Governs(rect));
    }

    internal static void Put(UiRect rect, int axis, float at, float size)
    {
        var outer = writing;
        writing = rect;
        rect.Put(axis, at, size);
        writing = outer;
    }

    internal static void Resize(UiRect rect, int axis, float size)
    {
        var outer = writing;
        writing = rect;
        rect.SetSize(axis, size);
        writing = outer;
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
