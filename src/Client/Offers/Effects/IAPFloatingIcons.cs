using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Lets signs of the open tab drift over the cloth behind the pages.</summary>
public sealed class IAPFloatingIcons : Component
{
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

    static float Between(Vector2 range) => Num.Lerp(range.X, range.Y, Random.Shared.NextSingle());

    /// <param name="sprite">The sign; null for none.</param>
    /// <param name="howMany">-1 for the usual number.</param>
    public void SetSprite(Sprite? sprite, int howMany = -1)
    {
        for (int i = drifters.Count; i < Math.Max(count, maxCount); i++) drifters.Add(new(Overlay.Picture($"Icon {i + 1}", Transform, sprite, Unit)));
        int before = shown;
        shown = sprite == null ? 0 : Math.Min(howMany < 0 ? count : howMany, drifters.Count);
        for (int i = 0; i < drifters.Count; i++)
        {
            var drifter = drifters[i];
            drifter.Image.Sprite = sprite;
            drifter.Rect.Object.IsActive = i < shown;
            if (i >= before && i < shown) Begin(drifter, ((UiRect)Transform).Area, false);
        }
    }

    void Begin(Drifter drifter, Rect area, bool atEdge)
    {
        float size = Between(sizeRange), x = Random.Shared.NextSingle(), y = Random.Shared.NextSingle();
        (drifter.Size, drifter.Speed, drifter.Spin) = (size, Between(speedRange), (Random.Shared.NextSingle() * 2 - 1) * maxSpin);
        var at = area.Min + area.Size * new Vector2(x, y);
        if (atEdge && Random.Shared.NextSingle() < area.Height / (area.Width + area.Height)) at = new(area.Min.X - size, Num.Lerp(area.Min.Y - size, area.Max.Y, y));
        else if (atEdge) at = new(Num.Lerp(area.Min.X - size, area.Max.X, x), area.Min.Y - size);
        (drifter.Rect.Position, drifter.Rect.Angles, drifter.Rect.Scale) = (new(at, 0), new(0, 0, Random.Shared.NextSingle() * 360), new(size / Unit, size / Unit, 1));
        drifter.Image.Color = Color.White.WithAlpha(Between(alphaRange));
    }

    protected override void OnUpdate()
    {
        var area = ((UiRect)Transform).Area;
        var way = Vector2.Normalize(direction == Vector2.Zero ? Vector2.One : direction) * Clock.UnscaledDelta;
        for (int i = 0; i < shown; i++)
        {
            var drifter = drifters[i];
            var at = drifter.Rect.Position + new Vector3(way * drifter.Speed, 0);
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
