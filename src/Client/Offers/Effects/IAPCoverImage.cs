using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Lets a picture fill the frame above it, whatever the proportions of both.</summary>
[LooksOnly]
public sealed class IAPCoverImage : Component
{
    /// <summary>Whether the picture is cropped; else all of it is shown.</summary>
    public bool cover = true;
    /// <summary>The point of the picture that stays visible.</summary>
    public Vector2 focus = new(0.5f);

    Sprite? lastSprite;
    Vector2 lastFrame;

    Vector2 Frame => (Transform.Parent as UiRect)?.Size ?? default;

    protected override void OnEnabled() => Fit();

    protected override void OnLateUpdate()
    {
        if (Object.Get<Image>()?.Sprite != lastSprite || !Num.Near(Frame, lastFrame)) Fit();
    }

    public void Fit()
    {
        var rect = (UiRect)Transform;
        (lastSprite, lastFrame) = (Object.Get<Image>()?.Sprite, Frame);
        rect.Pivot = new(0.5f);
        if (lastSprite == null || lastFrame.X <= 0 || lastFrame.Y <= 0)
        {
            (rect.AnchorMin, rect.AnchorMax, rect.Place, rect.SizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero, Vector2.Zero);
            return;
        }
        var picture = new Vector2(lastSprite.Area.Width, lastSprite.Area.Height);
        var fits = lastFrame / picture;
        var size = picture * (cover ? MathF.Max(fits.X, fits.Y) : MathF.Min(fits.X, fits.Y));
        rect.AnchorMin = rect.AnchorMax = new(0.5f);
        (rect.SizeDelta, rect.Place) = (size, (size - lastFrame) * (new Vector2(0.5f) - focus));
    }
}
