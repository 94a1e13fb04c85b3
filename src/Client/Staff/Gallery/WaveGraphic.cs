using System.Numerics;
using Everglow.Engine.Audio;
using Everglow.Engine.Ui;

namespace Everglow.Staff;

/// <summary>Draws the mixer's latest output, the left channel over the right one.</summary>
public sealed class WaveGraphic : MeshGraphic
{
    const int Kept = 1 << 14, Shown = 2400, Points = 600;
    const float Gain = 3;
    static readonly Color LeftColor = Color.Parse("#FFDC86"), RightColor = Color.Parse("#7FE3D2");

    readonly float[] ring = new float[Kept];
    int written;

    /// <summary>The loudest sample of the visible part.</summary>
    public float Peak { get; private set; }

    protected override void OnCreated() => Mixer.Tape = Keep;
    protected override void OnDestroyed() => Mixer.Tape = null;
    protected override void OnLateUpdate() => Rebuild();

    // Called by the mixing thread; if a frame shows a mixture of old and new samples, that does no harm.
    void Keep(ReadOnlySpan<float> samples)
    {
        foreach (float sample in samples) ring[written++ & Kept - 1] = sample;
    }

    protected override void Build(MeshBuilder mesh)
    {
        int first = (written & ~1) - Shown * 2;
        Peak = 0;
        Side(mesh, first, 0.75f, LeftColor);
        Side(mesh, first + 1, 0.25f, RightColor);
    }

    void Side(MeshBuilder mesh, int first, float height, Color color)
    {
        var area = Rect.Area;
        float middle = area.Y + area.Height * height;
        var last = Vector2.Zero;
        for (int i = 0; i < Points; i++)
        {
            float sample = ring[first + i * (Shown / Points) * 2 & Kept - 1];
            Peak = MathF.Max(Peak, MathF.Abs(sample));
            var next = new Vector2(area.X + area.Width * i / (Points - 1), middle + Math.Clamp(sample * Gain, -1, 1) * area.Height / 4);
            if (i > 0)
            {
                var way = Vector2.Normalize(next - last);
                var side = new Vector2(-way.Y, way.X) * 1.6f;
                mesh.Quad(last - side, last + side, next + side, next - side, color);
            }
            last = next;
        }
    }
}
