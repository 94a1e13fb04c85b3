/*
 * Fills one card from an EventEntry: Show sets texts, button and room for the picture, and the
 * caller's time decides on tag and button. The picture comes later or at once through ShowPicture,
 * which EventImageCache is given as a callback. UIEventsWindow reads NavButton after Show and
 * calls ScrollBody for controllers.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Events;

/// <summary>The card of an event.</summary>
public sealed class UIEventsRow : Component
{
    const string DateFormat = "MMM d - h:mm tt";

    [Required] public Image image = null!;
    /// <summary>The room for the picture.</summary>
    [Required] public SceneObject picture = null!;
    [Required] public TextLabel titleLabel = null!, dateLabel = null!, bodyLabel = null!;
    [Required] public UIEventsBodyScroll bodyScroll = null!;
    [Required] public Button actionButton = null!;
    /// <summary>The card itself, which a controller selects if the event has no button.</summary>
    [Required] public Button cardButton = null!;
    /// <summary>Stand behind the dates.</summary>
    public string liveTag = "", endedTag = "";

    readonly WebPicture loaded = new();

    public Button NavButton => actionButton.Object.IsActive ? actionButton : cardButton;

    public void Show(EventEntry entry, DateTime now)
    {
        titleLabel.Text = entry.Title;
        titleLabel.Object.IsActive = entry.Title != "";
        dateLabel.Text = DescribeWhen(entry, now);
        bodyLabel.Text = entry.Body;
        // An event that is over keeps its card but loses its button, so NavButton falls back to
        // the card.
        actionButton.Object.IsActive = entry.HasButton && !entry.HasEnded(now);
        actionButton.Text = entry.ButtonLabel;
        (picture.IsActive, image.Enabled) = (entry.ImageUrl != "", false);
        // Room and image are set before Load, so that a callback within the call is not
        // overwritten.
        if (picture.IsActive) EventImageCache.Load(loaded, entry.ImageUrl, ShowPicture);
    }

    void ShowPicture(Sprite? found)
    {
        // Without a picture the room closes again.
        picture.IsActive = found != null;
        (image.Sprite, image.Enabled) = (found, true);
    }

    string DescribeWhen(EventEntry entry, DateTime now)
    {
        static string Local(DateTime utc) => utc.ToLocalTime().ToString(DateFormat);
        // The end is tested first; an event neither over nor live gets no tag.
        string tag = entry.HasEnded(now) ? endedTag : entry.IsLive(now) ? liveTag : "";
        return Local(entry.StartUtc) + (entry.EndUtc is { } end ? $"  to  {Local(end)}" : "") + (tag != "" ? $"   {tag}" : "");
    }

    /// <summary>Scrolls the text a few lines up or down.</summary>
    public void ScrollBody(int way)
    {
        // Without this test, a short text would hand the scroll to the outer view and move the
        // cards.
        if (bodyScroll.CanScroll) bodyScroll.OnScroll(new() { Scroll = new(0, way) });
    }

    protected override void OnDestroyed() => loaded.Clear();
}
