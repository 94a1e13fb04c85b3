namespace Everglow.Fight;

/// <summary>The charges of a skill that can be used several times in a row: their number, and the ring that shows when the next one is
/// there.</summary>
sealed class SlotCharges(SkillSlotButton slot)
{
    int charges;
    float rechargeSec, nextAt;
    bool overlayForEmpty;

    /// <summary>0 for a skill without charges.</summary>
    public int Most { get; private set; }

    public void Set(int charges, int max, float nextInMs, float rechargeMs, float useCdMs)
    {
        this.charges = charges;
        Most = max;
        rechargeSec = rechargeMs / 1000;
        nextAt = nextInMs > 0 ? Host.Current.Clock.Now + nextInMs / 1000 : 0;
        Show();
        ShowRing(charges > 0 && charges < max && nextInMs > 0 && rechargeMs > 0, rechargeMs > 0 ? nextInMs / rechargeMs : 0);
        float wait = MathF.Max(useCdMs, charges == 0 ? nextInMs : 0);
        if (wait > 0)
        {
            overlayForEmpty = charges == 0 && nextInMs >= useCdMs;
            slot.showCooldown(wait);
        }
        else EndEmptyOverlay();
    }

    public void Clear()
    {
        charges = Most = 0;
        nextAt = 0;
        overlayForEmpty = false;
        Show();
        ShowRing(false, 0);
    }

    public void Update()
    {
        if (Most < 1 || charges >= Most || nextAt <= 0) return;
        if (Host.Current.Clock.Now >= nextAt)
        {
            charges++;
            nextAt = charges < Most ? nextAt + rechargeSec : 0;
            Show();
            EndEmptyOverlay();
            if (charges >= Most) ShowRing(false, 0);
        }
        if (charges > 0 && nextAt > 0 && rechargeSec > 0) ShowRing(true, (nextAt - Host.Current.Clock.Now) / rechargeSec);
    }

    void EndEmptyOverlay()
    {
        if (!overlayForEmpty) return;
        overlayForEmpty = false;
        slot.cooldown?.ClearCooldown();
    }

    void Show()
    {
        if (slot.chargeText == null) return;
        slot.chargeText.Object.IsActive = Most > 0;
        slot.chargeText.Text = charges.ToString();
    }

    void ShowRing(bool on, float fill)
    {
        if (slot.rechargeRing == null) return;
        slot.rechargeRing.Object.IsActive = on;
        if (on) slot.rechargeRing.FillAmount = Math.Clamp(fill, 0, 1);
    }
}
