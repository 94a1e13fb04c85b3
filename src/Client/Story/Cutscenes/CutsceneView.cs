using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>Shows what the camera of a cutscene sees. As a part of the interface it covers whatever the game shows meanwhile.</summary>
public sealed class CutsceneView : Component
{
    const float Widest = 16 / 9f;

    [Required] public Camera eye = null!;
    [Required] public RawImage image = null!;

    Texture? picture;

    protected override void OnEnabled() => Fit();
    protected override void OnUpdate() => Fit();

    /// <summary>On wider screens both sides stay black: cutscenes know nothing beyond their pictures.</summary>
    void Fit()
    {
        int height = Math.Max(1, Screen.Height), width = Math.Clamp(Screen.Width, 1, (int)(height * Widest));
        if (image.Transform.Parent is UiRect screen) image.Rect.SizeDelta = screen.Size with { X = screen.Size.Y * width / height };
        if (picture != null && (picture.Width, picture.Height) == (width, height)) return;
        picture?.Destroy();
        eye.Target = image.Texture = picture = new(width, height);
        if (Camera.Main is { } world) eye.Smoothing = world.Smoothing;
    }

    /// <summary>Places a part of the interface over a point of the stage.</summary>
    public void PutOver(SceneObject part, Transform point)
    {
        var at = eye.WorldToView(point.WorldPosition);
        if (part.Transform is UiRect rect) rect.Place = (new Vector2(at.X, at.Y) - new Vector2(0.5f)) * image.Rect.Size;
    }

    protected override void OnDestroyed() => picture?.Destroy();
}
