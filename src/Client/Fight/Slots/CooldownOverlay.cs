using Everglow.Engine.Ui;
using Everglow.Skills;

namespace Everglow.Fight;

/// <summary>Covers a skill's button during its cooldown; it is enabled for exactly that time.</summary>
public sealed class CooldownOverlay : Component
{
    public Image? cdImage;
    [CodeOnly] public Skill? sk;
    float cdTime;
    bool holdFull;

    public float cdRemain { get; private set; }
    /// <summary>The length of the whole cooldown.</summary>
    public float period { get; private set; }

    public bool cooldownActive() => Object.IsActiveInScene;

    protected override void OnUpdate()
    {
        if (cdRemain <= 0) return;
        cdRemain -= Clock.Delta;
        Show();
    }

    void Show()
    {
        cdImage ??= Object.Get<Image>();
        if (cdImage != null) cdImage.FillAmount = Math.Clamp(Cover, 0, 1);
    }

    /// <summary>The share of the button that is covered.</summary>
    float Cover => holdFull ? 1 : cdTime > 0 ? cdRemain / cdTime : 0;

    void Start(float seconds)
    {
        cdRemain = seconds;
        Object.IsActive = true;
        Show();
        Combat.Instance?.startSkillCD(this);
    }

    /// <summary>Starts the cooldown anew, in milliseconds.</summary>
    public void ExecuteCooldown(float ms)
    {
        holdFull = false;
        cdTime = period = ms / 1000;
        Start(cdTime);
    }

    /// <summary>Shows a full cover until the server has confirmed the cooldown.</summary>
    public void ExecuteHeldCooldown(float ms)
    {
        ExecuteCooldown(ms);
        holdFull = true;
        Show();
    }

    /// <summary>Changes the length of a running cooldown without a jump of the cover.</summary>
    public void ResyncCooldown(float ms)
    {
        if (!cooldownActive() || cdRemain <= 0)
        {
            ExecuteCooldown(ms);
            return;
        }
        float share = Cover, left = ms / 1000;
        holdFull = false;
        period += left - cdRemain;
        cdTime = share > 0 ? left / share : period;
        Start(left);
    }

    public void SetRemaining(float ms)
    {
        if (ms <= 0)
        {
            if (cooldownActive()) ClearCooldown();
            return;
        }
        if (!cooldownActive() || cdRemain <= 0)
        {
            ExecuteCooldown(ms);
            return;
        }
        float left = ms / 1000;
        holdFull = false;
        period += left - cdRemain;
        cdTime = MathF.Max(cdTime, left);
        Start(left);
    }

    public void ClearCooldown()
    {
        holdFull = false;
        Combat.Instance?.stopSkillCD(this);
        Object.IsActive = false;
    }
}
