using System.Numerics;
using Everglow.Engine.Core;
using Silk.NET.OpenGL;

namespace Everglow.Engine.Graphics;

/// <summary>The nested clip areas. Upright ones with hard edges are free; the others are computed per pixel.</summary>
sealed class ClipStack
{
    /// <summary>How many soft or rotated areas can apply at once.</summary>
    public const int MostSoft = 4;

    readonly Stack<(Rect Pixels, int Soft)> areas = new();
    readonly Vector4[] rows = new Vector4[MostSoft * 2];
    Rect pixels;
    int soft;

    public bool IsEmpty { get; private set; }
    /// <summary>The pixels that can be drawn to; null without any area.</summary>
    public Rect? Pixels => areas.Count > 0 ? pixels : null;
    public int SoftCount => soft;

    /// <summary>Two rows for each soft area: the matrix from the world to -1..1 inside it, and the share of it that fades.</summary>
    public ReadOnlySpan<Vector4> Rows => rows.AsSpan(0, soft * 2);

    public void Clear()
    {
        areas.Clear();
        (soft, IsEmpty) = (0, false);
    }

    public void Push(in Matrix3x2 place, Rect area, Vector2 softness, in Matrix3x2 view)
    {
        areas.Push((pixels, soft));
        var toPixels = place * view;
        var a = Vector2.Transform(area.Min, toPixels);
        var b = Vector2.Transform(new(area.X + area.Width, area.Y), toPixels);
        var c = Vector2.Transform(area.Max, toPixels);
        var d = Vector2.Transform(new(area.X, area.Y + area.Height), toPixels);
        var covered = Rect.FromCorners(Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)),
            Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d)));
        if (areas.Count > 1) covered = covered.Within(pixels);
        pixels = covered;
        bool isUpright = (Math.Abs(a.Y - b.Y) < 0.5f && Math.Abs(b.X - c.X) < 0.5f)
            || (Math.Abs(a.X - b.X) < 0.5f && Math.Abs(b.Y - c.Y) < 0.5f);
        if ((!isUpright || softness.X > 0 || softness.Y > 0) && soft < MostSoft) AddSoft(place, area, softness);
        IsEmpty = MathF.Round(pixels.Width) <= 0 || MathF.Round(pixels.Height) <= 0;
    }

    void AddSoft(in Matrix3x2 place, Rect area, Vector2 softness)
    {
        var half = area.Size / 2;
        var toArea = new Matrix3x2(half.X, 0, 0, half.Y, area.Center.X, area.Center.Y) * place;
        if (!Matrix3x2.Invert(toArea, out var m)) return;
        var fade = Vector2.Max(softness / half, new(0.0001f));
        rows[soft * 2] = new(m.M11, m.M21, m.M31, fade.X);
        rows[soft * 2 + 1] = new(m.M12, m.M22, m.M32, fade.Y);
        soft++;
    }

    public void Pop()
    {
        if (!areas.TryPop(out var last)) return;
        (pixels, soft) = last;
        IsEmpty = areas.Count > 0 && (MathF.Round(pixels.Width) <= 0 || MathF.Round(pixels.Height) <= 0);
    }

    public void Apply(GL gl)
    {
        if (areas.Count == 0)
        {
            gl.Disable(EnableCap.ScissorTest);
            return;
        }
        int left = (int)MathF.Round(pixels.X), low = (int)MathF.Round(pixels.Y);
        int right = (int)MathF.Round(pixels.X + pixels.Width), top = (int)MathF.Round(pixels.Y + pixels.Height);
        gl.Enable(EnableCap.ScissorTest);
        gl.Scissor(left, low, (uint)Math.Max(right - left, 0), (uint)Math.Max(top - low, 0));
    }
}
