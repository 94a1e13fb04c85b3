using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Events;

/// <summary>A ribbon with the newest event. Once the player has seen all, a bell takes its place.</summary>
public sealed class UIEventsBanner : Component
{
    const float ScheduleCheckSeconds = 30;
    /// <summary>Longer headlines are cut off, so that the ribbon covers no more of the world.</summary>
    const float MaxTextWidth = 150;

    [Required] public SceneObject banner = null!, bell = null!;
    [Required] public TextLabel bannerLabel = null!;
    [Required] public LayoutElement bannerLabelLayout = null!;

    protected override void OnEnabled()
    {
        Hear(EventsService.Changed, Rebuild);
        Hear(Player.LevelGained, static _ => EventsService.CheckSchedule());
        Hear(Host.Current.PauseChanged, static isPaused =>
        {
            if (!isPaused) EventsService.Refresh(false);
        });
        EventsService.CheckSchedule();
        Rebuild();
        EventsService.Refresh(false);
        Run(WatchClock());
    }

    static IEnumerator<Wait> WatchClock()
    {
        while (true)
        {
            yield return Wait.RealSeconds(ScheduleCheckSeconds);
            EventsService.CheckSchedule();
        }
    }

    void Rebuild()
    {
        var newest = EventsService.BannerEvent;
        (banner.IsActive, bell.IsActive) = (newest != null, newest == null && EventsService.Entries.Count > 0);
        if (newest == null) return;
        bannerLabel.Text = newest.Headline.ReplaceLineEndings(" ");
        bannerLabelLayout.PreferredWidth = MathF.Min(bannerLabel.PreferredWidth, MaxTextWidth);
    }

    [Bindable] public void Open() => UIEventsWindow.Open();
    [Bindable] public void Toggle() => UIEventsWindow.Toggle();
}
