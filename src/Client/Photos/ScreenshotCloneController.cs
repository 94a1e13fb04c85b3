using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Photos;

/// <summary>Lies over a copy, and lets the player drag, scale, turn and mirror it.</summary>
public sealed class ScreenshotCloneController : Component, IPointerDown, IDrag
{
    /// <summary>The whole handle.</summary>
    [Required] public SceneObject handle = null!;
    /// <summary>The buttons below the body.</summary>
    [Required] public PhotoTools tools = null!;
    /// <summary>That of the other copy.</summary>
    public ScreenshotCloneController? other;
    /// <summary>Whether it was pressed last. Only then, and while no sticker does, it shows its buttons; others would cover them.</summary>
    public bool isChosen = true;
    /// <summary>The size of the body, which stands on its lower edge; without it the pictures are measured.</summary>
    public Vector2 bodySize;
    /// <summary>Compared to how large the copy was at first.</summary>
    public float minScaleFactor = 0.2f, maxScaleFactor = 2;
    /// <summary>For each second in which a button is held; the second one in degrees.</summary>
    public float growth = 1.2f, rotationSpeed = 180;

    readonly List<SpriteRenderer> pictures = [];
    SceneObject? clone;
    Vector3 OriginalPosition, OriginalRotation, OriginalScale;

    /// <summary>Handles a copy from now on.</summary>
    public void Take(SceneObject it)
    {
        clone = it;
        (OriginalPosition, OriginalRotation, OriginalScale) = (it.Transform.Position, it.Transform.Angles, it.Transform.Scale);
        if (bodySize == default) it.GetAllBelow(pictures);
    }

    public void Show(bool on) => handle.IsActive = on;

    protected override void OnLateUpdate() => FollowClone();

    void FollowClone()
    {
        if (!clone.IsAlive() || Camera.Main is not { } camera || ((UiRect)Transform).RootCanvas is not { } canvas) return;
        var bounds = Bounds(clone.Transform);
        var (low, high) = (ToCanvas(bounds.Min), ToCanvas(bounds.Max));
        var area = (UiRect)Transform;
        (area.Place, area.SizeDelta) = ((low + high) / 2, high - low);
        tools.Object.IsActive = isChosen && ScreenshotSticker.Selected == null;
        tools.StandBy(Rect.FromCorners(low, high));

        Vector2 ToCanvas(Vector2 world) => canvas.Rect.ToLocal(canvas.ScreenToWorld(ToScreen(world)));
        Vector2 ToScreen(Vector2 world) => camera.WorldToScreen(new(world, 0)) is var at ? new(at.X, at.Y) : default;
    }

    Rect Bounds(Transform it)
    {
        Vector2 low = new(float.MaxValue), high = new(float.MinValue);
        if (bodySize != default)
            for (int i = 0; i < 4; i++)
            {
                var corner = it.ToWorld(new(bodySize.X * (i % 2 - 0.5f), bodySize.Y * (i / 2)));
                (low, high) = (Vector2.Min(low, corner), Vector2.Max(high, corner));
            }
        foreach (var picture in pictures)
            if (picture is { IsRunning: true, Sprite: not null })
                (low, high) = (Vector2.Min(low, picture.Bounds.Min), Vector2.Max(high, picture.Bounds.Max));
        return Rect.FromCorners(low, high);
    }

    public void OnPointerDown(PointerEvent e)
    {
        ScreenshotSticker.DeselectStickerIfAny();
        tools.Follow();
        isChosen = true;
        if (other != null) other.isChosen = false;
    }

    public void OnDrag(PointerEvent e)
    {
        if (!clone.IsAlive() || Camera.Main is not { } camera) return;
        clone.Transform.WorldPosition += camera.ScreenToWorld(new(e.Position, 0)) - camera.ScreenToWorld(new(e.Position - e.Delta, 0));
    }

    // The buttons call these in each frame in which they are held.
    [Bindable] public void IncreaseSize() => ChangeSize(growth * Clock.Delta);
    [Bindable] public void DecreaseSize() => ChangeSize(-growth * Clock.Delta);
    [Bindable] public void RotateLeft() => Turn(rotationSpeed * Clock.Delta);
    [Bindable] public void RotateRight() => Turn(-rotationSpeed * Clock.Delta);

    void ChangeSize(float by)
    {
        if (!clone.IsAlive()) return;
        var (now, first) = (clone.Transform.Scale, OriginalScale);
        float factor = Math.Clamp(now.Y / first.Y + by, minScaleFactor, maxScaleFactor);
        clone.Transform.Scale = new(MathF.CopySign(first.X * factor, now.X), first.Y * factor, first.Z);
    }

    void Turn(float by)
    {
        if (clone.IsAlive()) clone.Transform.Angles += new Vector3(0, 0, by);
    }

    [Bindable]
    public void Flip()
    {
        if (clone.IsAlive()) clone.Transform.Scale *= new Vector3(-1, 1, 1);
    }

    [Bindable]
    public void ResetClone()
    {
        if (!clone.IsAlive()) return;
        (clone.Transform.Position, clone.Transform.Angles, clone.Transform.Scale) = (OriginalPosition, OriginalRotation, OriginalScale);
    }
}
