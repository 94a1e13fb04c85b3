using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Settings;

namespace Everglow.Entities;

/// <summary>One aura in a row, or the number of those that do not fit.</summary>
public sealed class AuraIconSlot : Component, IPointerEnter, IPointerExit, IPointerClick
{
    const string IconPath = "UI/SpriteAssets/ClassSkillIcons/";
    const float SweepStep = 0.004f;

    [Required] public Image backdrop = null!, icon = null!, sweep = null!;
    [Required] public TextLabel stacksText = null!;

    static readonly Dictionary<string, Sprite?> sprites = [];
    static readonly List<UiHit> hits = [];

    float lastFill = -1;

    /// <summary>The aura that it shows; null for the place with the number.</summary>
    [CodeOnly] public AuraIconData? Data { get; private set; }
    public float SweepFill => sweep.FillAmount;

    /// <summary>The last of several names, separated by commas, that has a picture.</summary>
    public static Sprite? LoadIcon(string? names)
    {
        if (string.IsNullOrEmpty(names)) return null;
        if (sprites.TryGetValue(names, out var known)) return known;
        foreach (string name in names.Split(',')) known = Library.Load<Sprite>(IconPath + name.Trim()) ?? known;
        return sprites[names] = known;
    }

    public void Set(AuraIconData d)
    {
        (Data, lastFill) = (d, -1);
        icon.Sprite = LoadIcon(d.icon);
        icon.Enabled = icon.Sprite != null;
        sweep.Object.IsActive = !d.Permanent;
        sweep.FillAmount = 0;
        (stacksText.Text, stacksText.Align) = (d.stacks < 2 ? "" : d.stacks.ToString(), Align.BottomRight);
        Object.IsActive = true;
    }

    /// <summary>Shows how many auras do not fit.</summary>
    public void SetMore(int count)
    {
        (Data, icon.Enabled, sweep.Object.IsActive) = (null, false, false);
        (stacksText.Text, stacksText.Align) = ("+" + count.ToString(), Align.Center);
        Object.IsActive = true;
    }

    public void SetInteractive(bool on) => backdrop.HitTarget = on;

    public void Tick(float now)
    {
        if (Data is not { Permanent: false } aura) return;
        float fill = 1 - Num.Clamp01((aura.endAt - now) / (aura.totalMs / 1000f));
        if (MathF.Abs(fill - lastFill) >= SweepStep) sweep.FillAmount = lastFill = fill;
    }

    public void OnPointerEnter(PointerEvent e)
    {
        if (SettingsManager.ShowToolTips) AuraIconTooltip.Show(this, false);
    }

    public void OnPointerExit(PointerEvent e)
    {
        // A finger also leaves when it is lifted after a tap.
        if (e.Id < 0 || !AuraIconTooltip.IsTapped) AuraIconTooltip.Hide(this);
    }

    protected override void OnDisabled() => AuraIconTooltip.Hide(this);

    /// <summary>Explains the aura, and passes the click on to what lies below.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        AuraIconTooltip.Show(this, true);
        UiEvents.HitTest(e.Position, hits);
        foreach (var hit in hits)
            if (hit.Object.GetAbove<AuraIconSlot>() == null && UiEvents.SendUp<IPointerClick>(hit.Object, e) != null) return;
    }
}
