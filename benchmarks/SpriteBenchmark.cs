/*
 * Draws 50,000 small quads in two ways, from one drawable that sends them all to the painter and
 * from one object with a renderer per sprite, and compares both with a loop that only computes
 * vertices into an array. The swarm is measured first and then disabled, so that the objects are
 * timed without it, but its Frame counter goes on driving their rotation.
 */
using System.Diagnostics;
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Benchmarks;

/// <summary>Fifty thousand rotated, tinted sprites, compared with a plain loop that fills an array with as many vertices.</summary>
static class SpriteBenchmark
{
    const int Sprites = 50000, Frames = 60, Rounds = 5;

    sealed class Swarm : Drawable
    {
        readonly Texture texture = new(256, 256);
        /// <summary>
        /// X and Y are the position, Z is the starting angle in radians.
        /// </summary>
        readonly Vector3[] places = new Vector3[Sprites];
        public int Frame;

        public Swarm()
        {
            var random = new Random(1);
            for (int i = 0; i < Sprites; i++)
                places[i] = new(random.NextSingle() * 18 - 9, random.NextSingle() * 10 - 5, random.NextSingle() * 6);
        }

        public override void Draw(Painter painter)
        {
            for (int i = 0; i < Sprites; i++)
            {
                var (sin, cos) = MathF.SinCos(places[i].Z + Frame * 0.02f);
                // The low five bits of i pick the column and the next five the row of a 32 by 32
                // grid: i = 70 gives column 6, row 2, so u = 0.1875 and v = 0.0625.
                float u = (i & 31) / 32f, v = (i >> 5 & 31) / 32f;
                painter.Quad(new(cos, sin, -sin, cos, places[i].X, places[i].Y), new(-0.03f, -0.03f, 0.06f, 0.06f), texture,
                    new(u, v, 1 / 32f, 1 / 32f), 0xff000000 | (uint)i * 2654435761);
            }
        }

        /// <summary>The same calculations, written to an array.</summary>
        public void Fill(Vertex[] into)
        {
            for (int i = 0; i < Sprites; i++)
            {
                ref var place = ref places[i];
                var (sin, cos) = MathF.SinCos(place.Z + Frame * 0.02f);
                // x and y are half the side, 0.03, times cosine and sine. Each corner combines
                // them, so (-0.03, -0.03) turns into (y - x, -y - x) around the place.
                float x = 0.03f * cos, y = 0.03f * sin, u = (i & 31) / 32f, v = (i >> 5 & 31) / 32f;
                uint color = 0xff000000 | (uint)i * 2654435761;
                int at = i * 4;
                into[at] = new(place.X - x + y, place.Y - y - x, u, v, color);
                into[at + 1] = new(place.X + x + y, place.Y + y - x, u + 1 / 32f, v, color);
                into[at + 2] = new(place.X + x - y, place.Y + y + x, u + 1 / 32f, v + 1 / 32f, color);
                into[at + 3] = new(place.X - x - y, place.Y - y + x, u, v + 1 / 32f, color);
            }
        }
    }

    public static void Run()
    {
        var host = new Host(HostOptions.Offscreen);
        new SceneObject("Camera").Add<Camera>().Transform.Position = new(0, 0, -10);
        var swarm = new SceneObject("Swarm").Add<Swarm>();
        var array = new Vertex[Sprites * 4];
        // These frames run before the garbage count starts, so what they allocate stays out of it.
        for (int i = 0; i < 50; i++) host.RunFrame(0.02f);
        long garbage = GC.GetAllocatedBytesForCurrentThread();
        double drawn = Measure(() => host.RunFrame(0.02f));
        // Covers 5 * 60 = 300 frames; the integer division below shows 0 for a total under 300
        // bytes.
        garbage = GC.GetAllocatedBytesForCurrentThread() - garbage;
        double plain = Measure(() => swarm.Fill(array));
        swarm.Enabled = false;
        var picture = new Sprite(new(64, 64), new(0, 0, 64, 64), new(0.5f), 1000);
        var parts = new List<Transform>();
        var random = new Random(2);
        for (int i = 0; i < Sprites; i++)
        {
            // The order i / 500 runs from 0 to 99, with 500 sprites in each.
            var part = new SceneObject("Part").Add<SpriteRenderer>();
            (part.Sprite, part.Color, part.Order) = (picture, new(random.NextSingle(), 1, 1), i / 500);
            part.Transform.Position = new(random.NextSingle() * 18 - 9, random.NextSingle() * 10 - 5, 0);
            parts.Add(part.Transform);
        }
        double still = Measure(() => host.RunFrame(0.02f));
        double turned = Measure(() =>
        {
            foreach (var part in parts) part.Angles = new(0, 0, swarm.Frame);
            host.RunFrame(0.02f);
        });
        Table.Add($"{Sprites:N0} turned, tinted sprites", drawn, 1.8, plain, garbage / (Rounds * Frames));
        Table.Add("the same number as objects at rest", still, 0, plain);
        Table.Add("the same number as objects that all turn", turned, 0, plain);

        double Measure(Action frame)
        {
            double best = double.MaxValue;
            for (int round = 0; round < Rounds; round++)
            {
                long start = Stopwatch.GetTimestamp();
                for (int i = 0; i < Frames; i++)
                {
                    // Advancing before each frame gives the swarm and the turning objects a new
                    // angle each time.
                    swarm.Frame++;
                    frame();
                }
                best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds / Frames);
            }
            return best;
        }
    }
}
