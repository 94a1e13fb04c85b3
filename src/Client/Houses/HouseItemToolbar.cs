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
    /// <summary>Other buttons at the upper and lower edge of the screen, which these may not cover.</summary>
    public UiRect[] plates = [];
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
        var (left, right) = (Beside(bounds.X, -Gap), Beside(bounds.Max.X, Gap));
        var free = canvas.Rect.Area;
        if (Object.GetBelow<UIHouseMenu>() is { } menu)
            free = Rect.FromCorners(free.Min, free.Max with { X = On(canvas, (UiRect)menu.slideButton.Transform).X - Gap });
        // Where one side has no room, both groups stand on the other.
        float leftWidth = leftGroup.Size.X * leftGroup.Scale.X, rightWidth = rightGroup.Size.X * rightGroup.Scale.X;
        bool fitsLeft = left.X - leftWidth >= free.X, fitsRight = right.X + rightWidth <= free.Max.X;
        if (fitsRight)
        {
            if (!fitsLeft) left.X = right.X + leftWidth;
            Put(leftGroup, left, free);
            Put(rightGroup, right, Rect.FromCorners(free.Min with { X = On(canvas, leftGroup).Max.X + Gap }, free.Max));
        }
        else
        {
            if (fitsLeft) right.X = left.X - rightWidth;
            Put(rightGroup, right, free);
            Put(leftGroup, left, Rect.FromCorners(free.Min, free.Max with { X = On(canvas, rightGroup).X - Gap }));
        }

        Vector2 Beside(float edge, float gap)
        {
            var screen = camera.WorldToScreen(new(edge, bounds.Center.Y, 0));
            return canvas.Rect.ToLocal(canvas.ScreenToWorld(new(screen.X + gap, screen.Y)));
        }

        void Put(UiRect group, Vector2 place, Rect free)
        {
            var size = group.Size * new Vector2(group.Scale.X, group.Scale.Y);
            var low = free.Min + size * group.Pivot;
            group.Place = Vector2.Clamp(place, low, Vector2.Max(low, free.Max - size * (Vector2.One - group.Pivot)));
            foreach (var plate in plates)
            {
                var (taken, own) = (On(canvas, plate), On(canvas, group));
                if (!own.Overlaps(taken)) continue;
                float step = taken.Center.Y > 0 ? taken.Y - Gap - own.Max.Y : taken.Max.Y + Gap - own.Y;
                group.Place += new Vector2(0, step);
            }
        }
    }

    /// <summary>Where something lies on the canvas.</summary>
    static Rect On(Canvas canvas, UiRect it) => Rect.FromCorners(canvas.Rect.ToLocal(it.ToWorld(it.Area.Min)),
        canvas.Rect.ToLocal(it.ToWorld(it.Area.Max)));
}
