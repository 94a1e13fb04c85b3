using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Houses;

/// <summary>The buttons on both sides of the selected furniture, and those of the layers.</summary>
public sealed class HouseItemToolbar : Component
{
    const float HOLD_REPEAT_INITIAL_DELAY = 0.35f, HOLD_REPEAT_INTERVAL = 0.06f;
    /// <summary>The distance from the furniture, in pixels.</summary>
    const float Gap = 10;

    [Required] public UiRect leftGroup = null!, rightGroup = null!;
    /// <summary>A button for each layer, and how it looks for the one that the furniture is on.</summary>
    public SceneObject?[] layerButtons = [], layerActiveButtons = [];

    Action<HouseItemInstance>? held;
    HeldRepeat repeat;

    static HouseItemInstance? target => HouseItemManager.Instance?.selectedItem.OrNull();

    /// <summary>The button of the front layer, while a piece is selected.</summary>
    public SceneObject? ForegroundButton =>
        target == null ? null : layerButtons[^1] is { IsActive: true } plain ? plain : layerActiveButtons[^1];

    internal void RefreshLayerControls()
    {
        for (int i = 0; i < layerButtons.Length; i++)
        {
            bool isCurrent = target?.data.layerName == HouseLayers.All[i];
            (layerButtons[i]!.IsActive, layerActiveButtons[i]!.IsActive) = (!isCurrent, isCurrent);
        }
        if (target == null) StopHoldRepeat();
    }

    [Bindable]
    public void SetLayer(int index)
    {
        target?.SetLayer(HouseLayers.All[index]);
        RefreshLayerControls();
    }

    [Bindable] public void Flip() => target?.FlipHorizontal();
    [Bindable] public void Deselect() => HouseItemManager.Instance?.DeselectCurrent();

    [Bindable]
    public void Remove()
    {
        if (target is { } item) HouseItemManager.Instance!.RemoveItem(item);
    }

    /// <summary>Resizes the furniture until the button is released; the middle of its left edge stays where it is.</summary>
    [Bindable]
    public void HoldScale(float step) => Hold(item =>
    {
        var bounds = item.GetWorldBounds();
        item.SetScale(step, new(bounds.X, bounds.Center.Y));
    });

    [Bindable] public void HoldZOrder(int step) => Hold(item => item.ChangeZOrder(step));

    void Hold(Action<HouseItemInstance> act)
    {
        (held, repeat) = (act, new());
        repeat.Tick(true, Clock.Now, HOLD_REPEAT_INITIAL_DELAY, HOLD_REPEAT_INTERVAL);
        if (target is { } item) act(item);
    }

    [Bindable] public void StopHoldRepeat() => held = null;

    protected override void OnDisabled() => StopHoldRepeat();

    protected override void OnUpdate()
    {
        if (held == null || target is not { } item) return;
        repeat.Tick(true, Clock.Now, HOLD_REPEAT_INITIAL_DELAY, HOLD_REPEAT_INTERVAL);
        if (repeat.IsStep) held(item);
    }

    protected override void OnLateUpdate()
    {
        if (target is not { } item || Camera.Main is not { } camera || leftGroup.RootCanvas is not { } canvas) return;
        var bounds = item.GetWorldBounds();
        Put(leftGroup, canvas, camera.WorldToScreen(new(bounds.X, bounds.Center.Y, 0)), -Gap);
        Put(rightGroup, canvas, camera.WorldToScreen(new(bounds.Max.X, bounds.Center.Y, 0)), Gap);
    }

    /// <summary>Puts buttons beside the furniture, but not outside of the screen.</summary>
    static void Put(UiRect group, Canvas canvas, Vector3 screen, float gap)
    {
        var (view, size) = (canvas.Rect.Area, group.Size * new Vector2(group.Scale.X, group.Scale.Y));
        var place = canvas.Rect.ToLocal(canvas.ScreenToWorld(new(screen.X + gap, screen.Y)));
        var low = view.Min + size * group.Pivot;
        group.Place = Vector2.Clamp(place, low, Vector2.Max(low, view.Max - size * (Vector2.One - group.Pivot)));
    }
}
