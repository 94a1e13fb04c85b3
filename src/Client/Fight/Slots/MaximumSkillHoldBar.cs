using Everglow.Engine.Ui;

namespace Everglow.Fight;

/// <summary>Fills while a skill is held or cast. A held skill is used when it is full.</summary>
public sealed class MaximumSkillHoldBar : Component
{
    public enum Modes { Hold, Cast }

    const float MidAt = 0.66f, EndAt = 0.9f, LastStretch = 0.33f;

    [Required] public Image? fillImage;
    public Color startColor = new(1, 0, 0), midColor = new(1, 0.92156863f, 0.015686275f), endColor = new(0, 1, 0);

    float duration, elapsedTime;

    public Modes Mode { get; private set; }
    /// <summary>The slot of its skill; -1 for none.</summary>
    public int Slot { get; private set; }

    public static MaximumSkillHoldBar? Get() => UISkillSlots.Instance?.HoldBar.OrNull();
    public bool IsShowing => Object.IsActive;
    public bool IsShowingMode(Modes mode) => IsShowing && Mode == mode;

    /// <returns>False while a held skill has the bar.</returns>
    public bool Show(int slot, int ms, Modes mode)
    {
        if (mode == Modes.Cast && IsShowingMode(Modes.Hold)) return false;
        Mode = mode;
        Slot = slot;
        duration = ms / 1000f;
        elapsedTime = 0;
        Paint(0);
        Object.IsActive = true;
        return true;
    }

    public void Disable() => Object.IsActive = false;

    /// <summary>Hides the bar if it shows that mode.</summary>
    public static void End(Modes mode)
    {
        if (Get() is { } bar && bar.IsShowingMode(mode)) bar.Disable();
    }

    protected override void OnUpdate()
    {
        elapsedTime += Clock.Delta;
        float share = duration <= 0 ? 1 : Math.Clamp(elapsedTime / duration, 0, 1);
        Paint(share);
        if (share < 1) return;
        Disable();
        if (Mode == Modes.Hold) Combat.Instance?.OnMaxHoldReached(Slot);
    }

    void Paint(float share)
    {
        if (fillImage == null) return;
        fillImage.FillAmount = share;
        fillImage.Color = share switch
        {
            < MidAt => Color.Lerp(startColor, midColor, share / MidAt),
            < EndAt => Color.Lerp(midColor, endColor, (share - MidAt) / LastStretch),
            _ => endColor,
        };
    }
}
