using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>Loads a picture from the web and fades it in.</summary>
public sealed class UIApopImageGetter : Component
{
    const float FadeTime = 0.25f;
    /// <summary>Pictures in panels are drawn this much smaller.</summary>
    internal const float InPanel = 0.15f;

    [Required] public Image ImageTarget = null!;
    /// <summary>Whether it is enlarged until it fills the screen.</summary>
    public bool covers;

    readonly WebPicture picture = new();
    Vector2 size;

    /// <summary>Shows a picture in place of the present one. A missing one leaves its place free.</summary>
    /// <param name="link">Its whole address; nothing for none.</param>
    /// <param name="scale">Its scale, where a pixel is one unit.</param>
    public void GetImage(string? link, float scale)
    {
        if (string.IsNullOrEmpty(link))
        {
            picture.Cancel();
            Object.IsActive = false;
            return;
        }
        picture.Load(link, found =>
        {
            if (found != null) Show(found, scale);
            else if (size == default) Object.IsActive = false;
        });
    }

    void Show(Sprite found, float scale)
    {
        ImageTarget.Sprite = found;
        size = new Vector2(found.Area.Width, found.Area.Height) * scale;
        (ImageTarget.Rect.SizeDelta, ImageTarget.Color) = (size, Color.White.WithAlpha(0));
        ImageTarget.Object.IsActive = Object.IsActive = true;
        if (Object.Get<LayoutElement>() is { } place) place.PreferredHeight = size.Y;
        Tween.To(() => 0f, alpha => ImageTarget.Color = Color.White.WithAlpha(alpha), 1, FadeTime).Bind(this);
    }

    protected override void OnLateUpdate()
    {
        if (!covers || size == default || ImageTarget.Transform.Parent is not UiRect screen) return;
        float missing = MathF.Max(screen.Size.X / size.X, screen.Size.Y / size.Y), scale = MathF.Max(missing, 1);
        if (ImageTarget.Rect.SizeDelta != size * scale) ImageTarget.Rect.SizeDelta = size * scale;
    }

    protected override void OnDestroyed() => picture.Clear();
}
