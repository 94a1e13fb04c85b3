/*
 * Keeps a pool of pictures drifting across this object's area. SetSprite creates the pool, gives
 * its pictures the sprite and decides how many are active; OnUpdate then moves just those and
 * sends each one that has left back through Begin. The first entries of the pool are the visible
 * ones, so the shown count is all that both methods need to share.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Lets signs of the open tab drift over the cloth behind the pages.</summary>
public sealed class IAPFloatingIcons : Component
{
    /// <summary>
    /// Pictures are made at this size and scaled to the drawn one: size 70 becomes scale 0.7.
    /// </summary>
    const float Unit = 100;

    public int count = 18, maxCount = 60;
    public Vector2 sizeRange = new(70, 160), speedRange = new(40, 90), direction = new(1, 0.75f), alphaRange = new(0.18f, 0.3f);
    /// <summary>In degrees per second.</summary>
    public float maxSpin = 12;

    sealed class Drifter(Image image)
    {
        public readonly Image Image = image;
        public readonly UiRect Rect = image.Rect;
        public float Size, Speed, Spin;
    }

    readonly List<Drifter> drifters = [];
    int shown;

    /// <param name="sprite">The sign; null for none.</param>
    /// <param name="howMany">-1 for the usual number.</param>
    public void SetSprite(Sprite? sprite, int howMany = -1)
    {
        // Fills the pool only up to the larger limit, so later calls reuse the pictures already
        // made.
        for (int i = drifters.Count; i < Math.Max(count, maxCount); i++)
            drifters.Add(new(Overlay.Picture($"Icon {i + 1}", Transform, sprite, Unit)));
        int before = shown;
        shown = sprite == null ? 0 : Math.Min(howMany < 0 ? count : howMany, drifters.Count);
        for (int i = 0; i < drifters.Count; i++)
        {
            var drifter = drifters[i];
            drifter.Image.Sprite = sprite;
            drifter.Rect.Object.IsActive = i < shown;
            // Only newly shown pictures get a place; going from 18 to 30 starts indices 18 to 29
            // and leaves the others drifting undisturbed.
            if (i >= before && i < shown) Begin(drifter, ((UiRect)Transform).Area, false);
        }
    }

    void Begin(Drifter drifter, Rect area, bool atEdge)
    {
        float size = Overlay.Between(sizeRange);
        (drifter.Size, drifter.Speed, drifter.Spin) = (size, Overlay.Between(speedRange), Overlay.Between(new(-maxSpin, maxSpin)));
        // Those that come in anew start just outside of the left or the lower edge.
        var from = atEdge ? area.Min - new Vector2(size) : area.Min;
        var at = new Vector2(Overlay.Between(new(from.X, area.Max.X)), Overlay.Between(new(from.Y, area.Max.Y)));
        // Picks the left edge in proportion to its length, so arrivals spread evenly: an area of
        // 1600 by 900 gives 900 / 2500, or 36 percent.
        int side = Random.Shared.NextSingle() < area.Height / (area.Width + area.Height) ? 0 : 1;
        // Index 0 is X and 1 is Y; pinning one of them puts the picture a full size outside that
        // edge.
        if (atEdge) at[side] = from[side];
        var rect = drifter.Rect;
        (rect.Position, rect.Angles, rect.Scale) = (new(at, 0), Overlay.AnyTurn, new(size / Unit, size / Unit, 1));
        drifter.Image.Color = Color.White.WithAlpha(Overlay.Between(alphaRange));
    }

    protected override void OnUpdate()
    {
        var area = ((UiRect)Transform).Area;
        // Normalizing makes speed independent of the length of direction; a zero vector would give
        // NaN, so the diagonal replaces it.
        var way = Vector2.Normalize(direction == Vector2.Zero ? Vector2.One : direction) * Clock.UnscaledDelta;
        for (int i = 0; i < shown; i++)
        {
            var drifter = drifters[i];
            var at = drifter.Rect.Position + new Vector3(way * drifter.Speed, 0);
            // The margin of a full size lets a picture leave completely before it is placed anew.
            if (at.X > area.Max.X + drifter.Size || at.Y > area.Max.Y + drifter.Size)
            {
                Begin(drifter, area, true);
                continue;
            }
            drifter.Rect.Position = at;
            drifter.Rect.Angles = new(0, 0, drifter.Rect.Angles.Z + drifter.Spin * Clock.UnscaledDelta);
        }
    }
}
