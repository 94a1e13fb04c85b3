using Everglow.Engine.Ui;

namespace Everglow.Fight;

/// <summary>Runs down around a button while its skill may go on with the next step.</summary>
public sealed class IndexSkillResetRing : Component
{
    static readonly List<IndexSkillResetRing> ActiveShared = [];

    [Required] public Image? fillImage;
    float duration, elapsedTime;
    int cd;
    string ico = "";
    SkillSlotButton? button;

    /// <summary>Whether it ends as soon as another shared one is used.</summary>
    public bool shared { get; private set; }
    /// <summary>Whether it goes on although its skill is used.</summary>
    public bool stay { get; private set; }
    public bool IsShowing => Object.IsActive;

    /// <summary>Starts it anew.</summary>
    /// <param name="owner">The button around which it is drawn.</param>
    /// <param name="ms">The time for the next step.</param>
    /// <param name="cooldown">The cooldown if the next step was not used.</param>
    /// <param name="icon">The icon that the button gets back then.</param>
    /// <param name="isShared">Whether it ends when another shared one is used.</param>
    /// <param name="stays">Whether the skill may be used again and again.</param>
    /// <param name="skew">Milliseconds that have passed already.</param>
    public void Show(SkillSlotButton owner, int ms, int cooldown, string icon, bool isShared, bool stays, float skew)
    {
        button = owner;
        duration = ms / 1000f;
        cd = cooldown;
        ico = icon;
        shared = isShared;
        stay = stays;
        elapsedTime = Math.Clamp(skew / 1000, 0, duration);
        Object.IsActive = true;
        ActiveShared.Remove(this);
        if (shared) ActiveShared.Add(this);
        Step(0);
    }

    protected override void OnUpdate() => Step(Clock.Delta);

    void Step(float seconds)
    {
        elapsedTime += seconds;
        float share = duration <= 0 ? 1 : Math.Clamp(elapsedTime / duration, 0, 1);
        if (fillImage != null) fillImage.FillAmount = 1 - share;
        if (share >= 1) CompleteNow();
    }

    /// <summary>The next step was not used: the skill starts from its first one, after a cooldown.</summary>
    public void CompleteNow()
    {
        Disable();
        if (button is not { } owner || !owner.IsAlive()) return;
        if (cd > 0) owner.showCooldown(cd);
        if (ico != "") owner.SetIcon(ico);
    }

    public void Disable() => Object.IsActive = false;
    protected override void OnDisabled() => ActiveShared.Remove(this);

    /// <summary>One of several shared skills was used: ends the rings of the others.</summary>
    public static void CompleteOthers()
    {
        foreach (var ring in ActiveShared.ToArray())
            if (!ring.stay) ring.CompleteNow();
    }
}
