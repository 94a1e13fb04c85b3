using Everglow.Engine.Text;

namespace Everglow.Offers;

/// <summary>Counts the time until an offer ends.</summary>
public sealed class IAPTimerLabel : Component
{
    public TextLabel? label;
    public string format = "Ends in {0}", endedText = "Ended";
    /// <summary>Hidden when there is no end; by default this object.</summary>
    public SceneObject? hideWhenNoTimer;
    public bool colorByTimeLeft;
    public Color normalColor = new(0.33f, 0.86f, 0.42f), urgentColor = new(1, 0.29f, 0.24f);
    public float urgentSeconds = 86400;

    DateTime? endUtc;
    float nextTick;
    /// <summary>The time left as the label says it, 0 once the offer is over.</summary>
    long? shown;

    public void SetEnd(DateTime? end)
    {
        (endUtc, shown) = (end, null);
        IAPShopUI.SetActive(hideWhenNoTimer ?? Object, end != null);
        Refresh();
    }

    protected override void OnUpdate()
    {
        if (endUtc != null && Clock.Unscaled >= nextTick) Refresh();
    }

    void Refresh()
    {
        nextTick = Clock.Unscaled + 1;
        if (label == null || endUtc is not { } end) return;
        var left = end - DateTime.UtcNow;
        if (colorByTimeLeft) label.Color = left.TotalSeconds <= urgentSeconds ? urgentColor : normalColor;
        // The text has no seconds as long as there are hours left, so it changes only once a minute.
        long step = left.TotalHours >= 1 ? TimeSpan.TicksPerMinute : TimeSpan.TicksPerSecond;
        long now = left > TimeSpan.Zero ? left.Ticks / step * step + 1 : 0;
        if (now == shown) return;
        shown = now;
        label.Text = left <= TimeSpan.Zero ? endedText : string.Format(format, IAPShopService.FormatTimeLeft(left));
    }
}
