using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>One aura in a row; darkness grows over it while its time runs out.</summary>
public sealed class AuraIconSlot : Component, IPointerEnter, IPointerExit, IPointerClick
{
    const string IconPath = "UI/SpriteAssets/ClassSkillIcons/";
    const float SweepStep = 0.004f;

    static readonly Dictionary<string, Sprite?> sprites = [];
    static readonly List<UiHit> hits = [];

    static AuraIconSlot() => Visit.AtEnd(sprites.Clear);

    [Required] public Image backdrop = null!, icon = null!, sweep = null!;
    [Required] public TextLabel stacksText = null!;

    float lastFill = -1;

    /// <summary>What it shows; none in the place that only counts.</summary>
    [CodeOnly] public AuraIconData? Data { get; private set; }
    public bool IsMore => Data == null;
    public float Remaining01 { get; private set; } = 1;
    public float SweepFill => sweep.FillAmount;

    /// <summary>The last of the named icons that there is.</summary>
    public static Sprite? LoadIcon(string? names)
    {
        if (string.IsNullOrEmpty(names)) return null;
        if (sprites.TryGetValue(names, out var known)) return known;
        Sprite? found = null;
        foreach (string name in names.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)) found = Library.Load<Sprite>(IconPath + name) ?? found;
        return sprites[names] = found;
    }

    public void Set(AuraIconData aura)
    {
        Data = aura;
        icon.Sprite = LoadIcon(aura.icon);
        icon.Enabled = icon.Sprite != null;
        (lastFill, Remaining01, sweep.FillAmount) = (-1, 1, 0);
        sweep.Object.IsActive = !aura.Permanent;
        Write(aura.stacks < 2 ? "" : aura.stacks.ToString(CultureInfo.InvariantCulture), Align.BottomRight);
    }

    /// <summary>Says only how many more there are.</summary>
    public void SetMore(int count)
    {
        Data = null;
        icon.Enabled = sweep.Object.IsActive = false;
        Write($"+{count}", Align.Center);
    }

    void Write(string text, Align align)
    {
        (stacksText.Text, stacksText.Align) = (text, align);
        Object.IsActive = true;
    }

    public void SetInteractive(bool on) => backdrop.HitTarget = on;

    public void Tick(float now)
    {
        if (Data is not { Permanent: false } aura) return;
        Remaining01 = Num.Clamp01((aura.endAt - now) / (aura.totalMs / 1000f));
        float fill = 1 - Remaining01;
        if (MathF.Abs(fill - lastFill) >= SweepStep) sweep.FillAmount = lastFill = fill;
    }

    public void OnPointerEnter(PointerEvent e) => AuraIconTooltip.Show(this, false);
    public void OnPointerExit(PointerEvent e) => AuraIconTooltip.Hide(this);
    protected override void OnDisabled() => AuraIconTooltip.Hide(this);

    /// <summary>Explains itself and lets the click go on to what lies below the row.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        AuraIconTooltip.Show(this, true);
        UiEvents.HitTest(e.Position, hits);
        foreach (var hit in hits)
            if (hit.Object.GetAbove<AuraIconSlot>() == null && UiEvents.SendUp<IPointerClick>(hit.Object, e) != null) break;
    }
}
