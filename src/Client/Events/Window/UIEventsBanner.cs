/*
 * Keeps one HUD widget in step with EventsService. Rebuild reads BannerEvent and the number of
 * entries, picks ribbon, bell or nothing, and lets FitLabel size the headline. It runs on
 * enabling, on Changed, and when ShowInHud is set while running. The service is prompted from here
 * on enabling, at a level gain, on resuming and by a repeating clock.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Events;

/// <summary>A ribbon with the newest event. Once the player has seen all, a bell takes its place.</summary>
public sealed class UIEventsBanner : Component, IRectChanged
{
    const float ScheduleCheckSeconds = 30;

    [Required] public SceneObject banner = null!, bell = null!;
    [Required] public TextLabel bannerLabel = null!;
    [Required] public LayoutElement bannerLabelLayout = null!;
    /// <summary>Stays free on each side of the ribbon.</summary>
    public float sideMargin;
    /// <summary>Whether anything is shown.</summary>
    public bool showInHud = true;

    [CodeOnly] public bool ShowInHud
    {
        get => showInHud;
        set
        {
            showInHud = value;
            // While the component does not run, the value is only stored; OnEnabled calls Rebuild,
            // which reads it.
            if (IsRunning) Rebuild();
        }
    }

    protected override void OnEnabled()
    {
        Hear(EventsService.Changed, Rebuild);
        Hear(Player.LevelGained, static _ => EventsService.CheckSchedule());
        Hear(Host.Current.PauseChanged, static isPaused =>
        {
            if (!isPaused) EventsService.Refresh(false);
        });
        EventsService.CheckSchedule();
        // Called outright, because ribbon and bell must be set even if the service has no change
        // to report.
        Rebuild();
        EventsService.Refresh(false);
        Run(WatchClock());
    }

    static IEnumerator<Wait> WatchClock()
    {
        while (true)
        {
            // The wait comes first, since OnEnabled has just checked the schedule.
            yield return Wait.RealSeconds(ScheduleCheckSeconds);
            EventsService.CheckSchedule();
        }
    }

    void Rebuild()
    {
        var newest = showInHud ? EventsService.BannerEvent : null;
        (banner.IsActive, bell.IsActive) = (newest != null, showInHud && newest == null && EventsService.Entries.Count > 0);
        if (newest == null) return;
        // Line breaks become spaces to keep the headline on one line. The text must be set before
        // FitLabel, which measures it.
        bannerLabel.Text = newest.Headline.ReplaceLineEndings(" ");
        FitLabel();
    }

    /// <summary>Cuts off a headline only where the ribbon would become wider than this object.</summary>
    void FitLabel() => bannerLabelLayout.PreferredWidth = MathF.Min(bannerLabel.PreferredWidth, MathF.Max(0, RoomForLabel()));

    float RoomForLabel()
    {
        // With a width of 400, margins of 10, paddings of 8 and 8, and one icon of 32 with spacing
        // 6, 326 is left: a label of 500 is cut to that, one of 200 keeps its width.
        float room = ((UiRect)Transform).Size.X - 2 * sideMargin;
        if (banner.Get<HorizontalGroup>() is not { } row) return room;
        room -= row.Padding.X + row.Padding.Y;
        // Each counted part brings one spacing, the gap between it and its neighbour; the label
        // itself adds none.
        foreach (var part in banner.Transform.Children)
            if (part.Object is { IsActive: true } it && it != bannerLabel.Object && it.Get<LayoutElement>() is { Ignore: false } size)
                room -= size.PreferredWidth + row.Spacing;
        return room;
    }

    void IRectChanged.OnRectChanged()
    {
        if (banner.IsActive) FitLabel();
    }

    [Bindable] public void Open() => UIEventsWindow.Open();
    [Bindable] public void Toggle() => UIEventsWindow.Toggle();
}
