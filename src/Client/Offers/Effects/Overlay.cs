using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Makes the small pictures that fly and twinkle over the shop.</summary>
static class Overlay
{
    /// <summary>A random number in a range.</summary>
    public static float Between(Vector2 range) => Num.Lerp(range.X, range.Y, Random.Shared.NextSingle());

    /// <summary>A random turn, in degrees.</summary>
    public static Vector3 AnyTurn => new(0, 0, Random.Shared.NextSingle() * 360);

    /// <summary>A square picture that the pointer does not notice.</summary>
    public static Image Picture(string name, Transform parent, Sprite? sprite, float size)
    {
        var rect = new SceneObject(name, parent).Add<UiRect>();
        rect.SizeDelta = new(size);
        var image = rect.Object.Add<Image>();
        (image.Sprite, image.KeepAspect, image.HitTarget) = (sprite, true, false);
        return image;
    }

    /// <summary>A rectangle that fills its parent and covers what lies in it.</summary>
    public static UiRect Sheet(string name, Transform parent)
    {
        var rect = new SceneObject(name, parent).Add<UiRect>();
        (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        return rect;
    }
}
