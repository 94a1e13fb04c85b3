using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>Shows what the camera of a cutscene sees. As a part of the interface it covers whatever the game shows meanwhile.</summary>
public sealed class CutsceneView : Component
{
    const float Widest = 16 / 9f;

    [Required] public Camera cutsceneCamera = null!;
    [Required] public RawImage image = null!;

    Texture? picture;

    /// <summary>How many units of the stage one unit of the picture shows, while the camera neither moves nor grows.</summary>
    public float StageUnits => 2 * cutsceneCamera.Size / Dialogger_MovementTransform.Unit / image.Rect.Size.Y;

    protected override void OnEnabled() => Fit();
    protected override void OnUpdate() => Fit();

    /// <summary>On wider screens both sides stay black: cutscenes know nothing beyond their pictures.</summary>
    void Fit()
    {
        if (image.Transform.Parent is not UiRect { RootCanvas: { } canvas } room) return;
        var size = Vector2.Abs(canvas.WorldToScreen(room.ToWorld(room.Area.Max)) - canvas.WorldToScreen(room.ToWorld(room.Area.Min)));
        size = Vector2.Min(size, new(Screen.Width, Screen.Height));       // it may not have been fitted into its room yet
        int height = Math.Max(1, (int)MathF.Round(size.Y)), width = Math.Clamp((int)MathF.Round(size.X), 1, (int)(height * Widest));
        image.Rect.SizeDelta = room.Size with { X = room.Size.Y * width / height };
        if (picture != null && (picture.Width, picture.Height) == (width, height)) return;
        picture?.Destroy();
        cutsceneCamera.Target = image.Texture = picture = new(width, height);
        if (Camera.Main is { } world) cutsceneCamera.Smoothing = world.Smoothing;
    }

    /// <summary>Places a part of the interface over a point of the stage.</summary>
    public void PutOver(SceneObject part, Transform point)
    {
        var at = cutsceneCamera.WorldToView(point.WorldPosition);
        if (part.Transform is UiRect rect) rect.Place = (new Vector2(at.X, at.Y) - new Vector2(0.5f)) * image.Rect.Size;
    }

    /// <summary>A point of the screen, in units of the picture from its middle.</summary>
    public Vector2 ToFilm(Vector2 pointer) => image.Rect.ScreenToLocal(pointer, out var at) ? at : default;

    protected override void OnDestroyed() => picture?.Destroy();
}
