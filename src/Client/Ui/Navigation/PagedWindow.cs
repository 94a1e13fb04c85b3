namespace Everglow.Ui;

/// <summary>A window of several pages, from which Cancel on a controller first goes back to the list of pages.</summary>
public abstract class PagedWindow : Component
{
    static PagedWindow? active;

    /// <summary>The open one.</summary>
    public static PagedWindow? Active { get => active.OrNull(); protected set => active = value; }

    /// <summary>Goes back in a window, if it has pages.</summary>
    /// <returns>Whether a page was open.</returns>
    public static bool StepBack(SceneObject window) => Active is { } it && it.Object == window && it.TryStepBackToCategories();

    /// <returns>Whether a page was open.</returns>
    public abstract bool TryStepBackToCategories();
}
