using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Entities;

/// <summary>The tooltip of an aura: what it is and how long it lasts. There is only one.</summary>
public sealed class AuraIconTooltip : Component
{
    const float TapSeconds = 2.5f, RefreshSeconds = 0.2f, EdgeMargin = 8;

    static AuraIconTooltip? instance;

    [Required] public TextLabel label = null!;

    AuraIconSlot? owner;
    float hideAt, nextRefresh;

    public static AuraIconSlot? Owner => instance.OrNull() is { IsRunning: true } shown ? shown.owner : null;

    /// <summary>Whether it was opened by a tap, and closes by itself.</summary>
    public static bool IsTapped => instance.OrNull() is { hideAt: > 0 };

    /// <param name="slot">The aura to explain.</param>
    /// <param name="tap">Opened by a finger, which cannot hover: the tooltip closes by itself.</param>
    public static void Show(AuraIconSlot slot, bool tap)
    {
        if (slot.Data == null || Landmarks.WindowList is not { } windows) return;
        instance = instance.OrNull() ?? Templates.Make("UI/AuraIcons/AuraIconTooltip", windows.Transform)?.Get<AuraIconTooltip>();
        if (instance is not { } tip) return;
        (tip.owner, tip.hideAt) = (slot, tap ? tip.Clock.Unscaled + TapSeconds : 0);
        tip.Object.IsActive = true;
        tip.Refresh();
        var rect = (UiRect)tip.Transform;
        rect.PlaceAbove((UiRect)slot.Transform, 0, EdgeMargin);
        rect.Index = int.MaxValue;
    }

    public static void Hide(AuraIconSlot slot)
    {
        if (instance.OrNull() is not { } tip || tip.owner != slot) return;
        tip.owner = null;
        tip.Object.IsActive = false;
    }

    void Refresh()
    {
        nextRefresh = Clock.Unscaled + RefreshSeconds;
        if (owner?.Data is not { } aura) return;
        string name = aura.stacks > 1 ? $"{aura.nam} x{aura.stacks}" : aura.nam;
        label.Text = aura.Permanent ? name + "\nPermanent" : $"{name}\n{MathF.Max(0, aura.endAt - Clock.Unscaled):0.0}s left";
    }

    protected override void OnUpdate()
    {
        if (owner.OrNull()?.Data == null) Object.IsActive = false;
        else if (hideAt > 0 && Clock.Unscaled >= hideAt) Hide(owner!);
        else if (Clock.Unscaled >= nextRefresh) Refresh();
    }
}
