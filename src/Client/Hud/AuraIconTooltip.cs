using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Screen = Everglow.Engine.Platform.Screen;

namespace Everglow.Hud;

/// <summary>Names an aura and says how long it lasts; there is one for all.</summary>
public sealed class AuraIconTooltip : Component
{
    const string Template = "UI/AuraIcons/AuraIconTooltip";
    const float TapSeconds = 2.5f, RefreshSeconds = 0.2f;

    static AuraIconTooltip? instance;

    [Required] public TextLabel label = null!;
    AuraIconSlot? owner;
    float hideAt, nextRefresh;

    public static AuraIconSlot? Owner => instance.OrNull() is { Object.IsActive: true } shown ? shown.owner.OrNull() : null;

    static bool Spawn()
    {
        if (instance.IsAlive()) return true;
        if (HUDCanvas.instance == null || Landmarks.WindowList is not { } windows) return false;
        if (Library.Load<Template>(Template) is not { } template)
        {
            Log.Error($"AuraIconTooltip: prefab not found at Resources/{Template}");
            return false;
        }
        instance = template.Instantiate(windows.Transform).Get<AuraIconTooltip>();
        return instance != null;
    }

    /// <summary>Explains an aura until it is left, or after a tap for a moment.</summary>
    public static void Show(AuraIconSlot slot, bool tap)
    {
        if (slot.IsMore || !Spawn()) return;
        var it = instance!;
        (it.owner, it.hideAt) = (slot, tap ? it.Clock.Unscaled + TapSeconds : 0);
        it.Object.IsActive = true;
        it.Refresh();
        it.Place(slot);
    }

    public static void Hide(AuraIconSlot slot)
    {
        if (instance.OrNull() is not { } it || it.owner != slot) return;
        it.owner = null;
        it.Object.IsActive = false;
    }

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
    }

    protected override void OnUpdate()
    {
        float now = Clock.Unscaled;
        if (!owner.IsAlive() || owner.IsMore) Object.IsActive = false;
        else if (hideAt > 0 && now >= hideAt) Hide(owner);
        else if (now >= nextRefresh) Refresh();
    }

    /// <summary>Stands on the icon, or hangs below it where the picture ends.</summary>
    void Place(AuraIconSlot slot)
    {
        var rect = (UiRect)Transform;
        Span<Vector3> corners = stackalloc Vector3[4], own = stackalloc Vector3[4];
        ((UiRect)slot.Transform).Corners(corners);
        Engine.Ui.Layout.Now(rect);
        rect.Pivot = new(0.5f, 0);
        rect.WorldPosition = (corners[1] + corners[2]) / 2;
        rect.Corners(own);
        if (rect.RootCanvas is { } canvas && canvas.WorldToScreen(new(own[1].X, own[1].Y)).Y > Screen.Height)
        {
            rect.Pivot = new(0.5f, 1);
            rect.WorldPosition = (corners[0] + corners[3]) / 2;
        }
        rect.Index = int.MaxValue;
    }

    void Refresh()
    {
        if (owner?.Data is not { } aura) return;
        nextRefresh = Clock.Unscaled + RefreshSeconds;
        string name = aura.stacks > 1 ? $"{aura.nam} x{aura.stacks}" : aura.nam;
        label.Text = name + "\n" + (aura.Permanent ? "Permanent" : string.Create(CultureInfo.InvariantCulture, $"{MathF.Max(0, aura.endAt - Clock.Unscaled):0.0}s left"));
    }
}
