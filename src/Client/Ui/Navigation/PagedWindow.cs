namespace Everglow.Ui;

/// <summary>A window of several pages, from which a controller first goes back to their list.</summary>
public abstract class PagedWindow : Component
{
    static PagedWindow? active;

    /// <summary>The one that is open.</summary>
    public static PagedWindow? Active { get => active.OrNull(); protected set => active = value; }

    /// <returns>Whether there was a page to leave.</returns>
    public abstract bool TryStepBackToCategories();
}
