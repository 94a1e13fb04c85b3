using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.World;

// How a shape is painted. Its edge is the unit square or the unit circle, with y upwards.
public sealed partial class FakeSprite
{
    public enum SpriteForm { Rect, Ellipse }

    /// <summary>A straight band across the shape. It paints a colour, or with a transparent one cuts the shape open.</summary>
    [ForArchives]
    public sealed record Cut
    {
        public Color color = Color.White;
        /// <summary>From 0, a hard edge, to 1, where it mixes with the shape up to its middle.</summary>
        public float falloff;
        /// <summary>In the units of the radius.</summary>
        public float width = 0.1f;
        /// <summary>In degrees; at 0 it runs along the width of the shape.</summary>
        public float rotation;
        /// <summary>A point that it passes through, from 0 0 (upper left) to 1 1.</summary>
        public Vector2 position = new(0.5f);
    }

    /// <summary>All that decides how a texture looks.</summary>
    public readonly record struct TextureKey(SpriteForm form, float falloff, Vector2 falloffOrigin, float rotation, Vector2 aspect,
        Cut[] cuts, Vector2 size, Color baseColor)
    {
        public bool Equals(TextureKey other) =>
            form == other.form && falloff == other.falloff && falloffOrigin == other.falloffOrigin && rotation == other.rotation
                && aspect == other.aspect
            && size == other.size && baseColor == other.baseColor && cuts.AsSpan().SequenceEqual(other.cuts);

        public override int GetHashCode()
        {
            var hash = new HashCode();
            foreach (var cut in cuts) hash.Add(cut);
            return HashCode.Combine(HashCode.Combine(form, falloff, falloffOrigin), rotation, aspect, size, baseColor, hash.ToHashCode());
        }
    }

    /// <summary>A cut as each pixel needs it.</summary>
    readonly record struct Band(Vector2 Through, Vector2 Across, float Half, float Soft, Color Color);

    const int Resolution = 64;
    const float Least = 0.00001f;

    static readonly byte[] Pixels = new byte[Resolution * Resolution * 4];

    static Texture BakeTexture(in TextureKey key)
    {
        var texture = new Texture(Resolution, Resolution);
        Paint(key, Pixels);
        texture.Write(new(0, 0, Resolution, Resolution), Pixels);
        return texture;
    }

    /// <summary>Paints the shape from the bottom up, with premultiplied colours.</summary>
    internal static void Paint(in TextureKey key, Span<byte> pixels)
    {
        var (extent, radii) = (PatternExtent(key), Vector2.Max(key.aspect, new(Least)));
        var (sin, cos) = MathF.SinCos(key.rotation * Num.Radians);
        var origin = FakeFalloff.ToOrigin(key.falloffOrigin);
        float power = MathF.Max(key.falloff, 0.0001f);
        Span<Band> bands = new Band[key.cuts.Length];
        for (int i = 0; i < bands.Length; i++) bands[i] = BandOf(key.cuts[i], key, key.size * extent * 2 / Resolution);
        for (int row = 0; row < Resolution; row++)
            for (int column = 0; column < Resolution; column++)
            {
                var at = extent * (2 * new Vector2(column + 0.5f, row + 0.5f) / Resolution - Vector2.One);
                var point = key.rotation == 0 ? at : Turned(at * radii, -sin, cos) / radii;
                float coverage = ShapeCoverage(key.form, point);
                if (coverage > 0) coverage *= MathF.Pow(1 - FalloffParameter(key.form, origin, point), power);
                var color = ApplyCuts(bands, at * key.size, key.baseColor, coverage) * 255;
                int to = (row * Resolution + column) * 4;
                pixels[to] = (byte)Num.Round(color.X);
                pixels[to + 1] = (byte)Num.Round(color.Y);
                pixels[to + 2] = (byte)Num.Round(color.Z);
                pixels[to + 3] = (byte)Num.Round(color.W);
            }
    }

    static Vector2 Turned(Vector2 it, float sin, float cos) => new(it.X * cos - it.Y * sin, it.X * sin + it.Y * cos);

    /// <summary>How much larger the picture is than the shape, so that a turned ellipse has room.</summary>
    internal static Vector2 PatternExtent(in TextureKey key)
    {
        if (key.form != SpriteForm.Ellipse || key.rotation == 0) return Vector2.One;
        var (sin, cos) = MathF.SinCos(key.rotation * Num.Radians);
        var radii = Vector2.Max(key.aspect, new(Least));
        return new(new Vector2(cos, radii.Y / radii.X * sin).Length(), new Vector2(cos, radii.X / radii.Y * sin).Length());
    }

    /// <summary>1 inside the shape and 0 outside, with an edge as soft as a pixel.</summary>
    static float ShapeCoverage(SpriteForm form, Vector2 point) =>
        Num.Clamp01((1 - (form == SpriteForm.Rect ? MathF.Max(MathF.Abs(point.X), MathF.Abs(point.Y)) : point.Length())) * Resolution / 2);

    /// <summary>How far a point is on the way from the origin to the edge.</summary>
    static float FalloffParameter(SpriteForm form, Vector2 origin, Vector2 point)
    {
        float way = Vector2.Distance(origin, point);
        return way < Least ? 0 : Num.Clamp01(way / MathF.Max(DistanceToEdge(form, origin, (point - origin) / way), Least));
    }

    static float DistanceToEdge(SpriteForm form, Vector2 origin, Vector2 way) =>
        form == SpriteForm.Rect ? MathF.Min(ToSide(origin.X, way.X), ToSide(origin.Y, way.Y))
            : FakeFalloff.DistanceToEllipseEdge(origin, way);

    static float ToSide(float from, float way) => MathF.Abs(way) <= Least ? float.MaxValue : (MathF.Sign(way) - from) / way;

    // A band is never sharper than a pixel across it.
    static Band BandOf(in Cut cut, in TextureKey key, Vector2 pixel)
    {
        var (sin, cos) = MathF.SinCos(key.rotation * Num.Radians);
        var through = Turned(key.size * FakeFalloff.ToShapeSpace(cut.position), sin, cos);
        (sin, cos) = MathF.SinCos((cut.rotation + key.rotation) * Num.Radians);
        float sharpest = pixel.X * MathF.Abs(sin) + pixel.Y * MathF.Abs(cos);
        return new(through, new(-sin, cos), cut.width / 2, MathF.Max(MathF.Max(cut.width / 2 * cut.falloff, sharpest), Least), cut.color);
    }

    /// <summary>The premultiplied colour of a point; where bands cross, the later one wins.</summary>
    static Vector4 ApplyCuts(ReadOnlySpan<Band> bands, Vector2 at, Color baseColor, float coverage)
    {
        var color = new Vector4(baseColor.R, baseColor.G, baseColor.B, 1) * coverage;
        foreach (ref readonly var band in bands)
        {
            var cut = new Vector4(band.Color.R, band.Color.G, band.Color.B, 1) * (band.Color.A * coverage);
            color = Vector4.Lerp(color, cut, CutWeight(band, at));
        }
        return color;
    }

    /// <summary>1 within the band, 0 beside it, and smooth in between.</summary>
    static float CutWeight(in Band band, Vector2 at)
    {
        float inside = Num.Clamp01((band.Half - MathF.Abs(Vector2.Dot(at - band.Through, band.Across))) / band.Soft);
        return inside * inside * (3 - 2 * inside);
    }
}
