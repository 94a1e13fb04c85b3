using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Where particles are emitted.</summary>
public enum ParticleShape { Point, Circle, Box, Cone }

/// <summary>Whether particles stay upright on the screen, or rotate and mirror with their object.</summary>
public enum ParticleAlignment { View, Local }

/// <summary>Emits a number of particles at once, at a time of each cycle.</summary>
[ForArchives]
public sealed class Burst
{
    /// <summary>Also of all bursts of a system in one frame.</summary>
    internal const int MostRepeats = 10_000;

    public float Time;
    /// <summary>Minimum and maximum.</summary>
    public Vector2 Count = new(10);
    public int Repeats { get; set => field = Math.Clamp(value, 0, MostRepeats); } = 1;
    public float Gap { get; set => field = MathF.Max(value, 0); } = 0.1f;
}

/// <summary>A system that emits where a particle of another system is emitted or ends.</summary>
[ForArchives]
public sealed class SubSystem
{
    public ParticleSystem? System;
    public bool AtDeath = true;
    public int Count = 1;
}

/// <summary>Emits and moves particles. Pairs of numbers are minimum and maximum; each particle gets a random value in between.</summary>
[ForArchives]
public sealed class ParticleSystem : Renderer, IMoving
{
    /// <summary>Of one system, and of all together: a map with thousands of them would fill the memory.</summary>
    const int Limit = 100_000, MostOfAll = 200_000;
    const int MostLinks = 8;
    static Sprite? dot;
    static int links, all;

    Particle[] particles = new Particle[16];
    float time, due, delayLeft;
    bool isStopped = true, isEmittingEnded, isFresh;
    Rect covered;

    /// <summary>The length of a cycle in seconds.</summary>
    public float Duration { get; set; } = 5;
    public bool Loop { get; set; } = true;
    public Vector2 Delay { get; set; }
    public bool PlaysOnStart { get; set; } = true;
    /// <summary>Speeds up or slows down this system alone.</summary>
    public float TimeScale { get; set; } = 1;
    public int MostParticles { get; set => field = Math.Clamp(value, 0, Limit); } = 1000;

    public Vector2 Lifetime { get; set; } = new(5);
    public Vector2 Speed { get; set; } = new(5);
    public Vector2 Size { get; set; } = new(1);
    public Vector2 Turn { get; set; }
    /// <summary>Degrees per second.</summary>
    public Vector2 Spin { get; set; }
    public Color StartColor { get; set; } = Color.White;
    /// <summary>If set, each particle gets a random colour between the two.</summary>
    public Color? OtherColor { get; set; }
    public float Gravity { get; set; }

    /// <summary>Whether it emits on its own, and not only when <see cref="Emit"/> is called.</summary>
    public bool Emits { get; set; } = true;
    /// <summary>Particles per second.</summary>
    public float Rate { get; set; } = 10;
    public List<Burst> Bursts = [];

    public ParticleShape Shape { get; set; }
    /// <summary>Width and height of a box; other shapes use x as their radius.</summary>
    public Vector2 ShapeSize { get; set; } = new(1);
    /// <summary>Direction of flight in degrees, counter-clockwise from the right; from a circle they fly outward.</summary>
    public float Direction { get; set; } = 90;
    /// <summary>Random deviation of the direction in degrees.</summary>
    public float Spread { get; set; }

    /// <summary>Multiplies the size, the spin and the alpha over a particle's lifetime from 0 to 1.</summary>
    public Curve? SizeOverLife { get; set; }
    public Curve? SpinOverLife { get; set; }
    public Curve? AlphaOverLife { get; set; }
    /// <summary>Colours over the lifetime, evenly spaced.</summary>
    public List<Color> ColorsOverLife = [];

    /// <summary>Whether emitted particles stay where they are when the system moves.</summary>
    public bool InWorld { get; set; }
    public ParticleAlignment Alignment { get; set; }
    /// <summary>The sprite of each particle; null is a soft dot.</summary>
    public Sprite? Sprite { get; set; }
    public List<SubSystem> SubSystems = [];

    /// <summary>The live particles; can be changed.</summary>
    public Span<Particle> Particles => particles.AsSpan(0, Count);
    public int Count
    {
        get;
        private set
        {
            all += value - field;
            field = value;
        }
    }

    int Room => Math.Min(MostParticles - Count, MostOfAll - all);
    public bool IsPaused { get; private set; }

    /// <summary>Whether it still emits or has live particles.</summary>
    public bool IsPlaying => !IsPaused && (!isStopped && !isEmittingEnded || Count > 0 || WillBegin);

    public override Rect Bounds => InWorld ? covered : Cover(Transform.World, covered);

    private protected override void Switched()
    {
        base.Switched();
        Movement.Set(this, IsOn);
        if (!IsOn) End(true);
        isFresh = IsOn;     // it starts with its next update, when the caller of Instantiate has set it up
    }

    /// <summary>Another host begins.</summary>
    internal static void Reset() => all = 0;

    bool WillBegin => isFresh && PlaysOnStart && !IsFedByOther();

    // A system that emits only for another one waits for that one's particles.
    bool IsFedByOther()
    {
        for (var at = Transform; at != null; at = at.Parent)
            if (at.Object.Get<ParticleSystem>() is { } other && other != this)
                foreach (var sub in other.SubSystems)
                    if (sub.System == this) return true;
        return false;
    }

    /// <summary>Starts a cycle, or continues after a pause.</summary>
    public void Play(bool withChildren = true) => Each(withChildren, static system =>
    {
        if (system.IsPaused) system.IsPaused = false;
        else if ((system.isStopped || system.isEmittingEnded) && !system.IsFedByOther()) system.Begin();
    });

    /// <summary>Stops emitting; live particles finish, unless they are cleared too.</summary>
    public void Stop(bool withChildren = true, bool clear = false)
    {
        if (clear) Each(withChildren, static system => system.End(true));
        else Each(withChildren, static system => system.End(false));
    }

    public void Pause(bool withChildren = true) =>
        Each(withChildren, static system => system.IsPaused = !system.isStopped || system.Count > 0);

    /// <summary>Removes all particles at once.</summary>
    public void Clear(bool withChildren = true) => Each(withChildren, static system => system.Count = 0);

    void Each(bool withChildren, Action<ParticleSystem> call)
    {
        call(this);
        if (!withChildren) return;
        foreach (var child in Transform.Children) EachBelow(child, call);
    }

    static void EachBelow(Transform at, Action<ParticleSystem> call)
    {
        if (at.Object.Get<ParticleSystem>() is { } system) call(system);
        foreach (var child in at.Children) EachBelow(child, call);
    }

    void Begin()
    {
        (isStopped, isEmittingEnded, IsPaused, isFresh) = (false, false, false, false);
        (time, due, delayLeft) = (0, 0, Between(Delay));
    }

    void End(bool clear)
    {
        (isStopped, IsPaused, isFresh) = (true, false, false);
        if (clear) Count = 0;
    }

    /// <summary>Emits some particles at once.</summary>
    public void Emit(int number)
    {
        for (int i = Math.Min(number, Room); i > 0; i--) Add(Vector2.Zero, false);
    }

    static float Between(Vector2 range) => range.X + (range.Y - range.X) * Random.Shared.NextSingle();

    void Add(Vector2 worldPlace, bool hasPlace)
    {
        if (Room <= 0) return;
        if (Count == particles.Length) Array.Resize(ref particles, Count * 2);
        float turn = (Direction + (Random.Shared.NextSingle() - 0.5f) * Spread) * Num.Radians;
        var way = new Vector2(MathF.Cos(turn), MathF.Sin(turn));
        var at = Vector2.Zero;
        if (Shape == ParticleShape.Box) at = new Vector2(Random.Shared.NextSingle() - 0.5f, Random.Shared.NextSingle() - 0.5f) * ShapeSize;
        else if (Shape == ParticleShape.Cone) at = new Vector2(-way.Y, way.X) * (Random.Shared.NextSingle() * 2 - 1) * ShapeSize.X;
        else if (Shape == ParticleShape.Circle)
        {
            float angle = Random.Shared.NextSingle() * MathF.Tau;
            way = new(MathF.Cos(angle), MathF.Sin(angle));
            at = way * (ShapeSize.X * MathF.Sqrt(Random.Shared.NextSingle()));
        }
        var velocity = way * Between(Speed);
        float size = Between(Size);
        if (hasPlace) at += InWorld ? worldPlace : Transform.ToLocal(worldPlace);
        if (InWorld)
        {
            ref readonly var world = ref Transform.World;
            at = hasPlace ? at : Vector2.Transform(at, world);
            velocity = Vector2.TransformNormal(velocity, world);
            size *= MathF.Abs(Transform.WorldScale.Y);
        }
        particles[Count++] = new()
        {
            Position = at, Velocity = velocity, Size = size, Turn = Between(Turn), Spin = Between(Spin), Lifetime = Between(Lifetime),
            Color = OtherColor is { } other ? Color.Lerp(StartColor, other, Random.Shared.NextSingle()) : StartColor,
        };
        GiveTo(false, at);
    }

    void GiveTo(bool atDeath, Vector2 at)
    {
        if (SubSystems.Count == 0 || links == MostLinks) return;   // sub-systems may refer to each other in a circle
        links++;
        for (int each = 0; each < Math.Min(SubSystems.Count, MostLinks); each++)
        {
            var sub = SubSystems[each];
            if (sub.AtDeath != atDeath || !sub.System.IsAlive() || sub.System == this || !sub.System.IsOn) continue;
            var world = InWorld ? at : Transform.ToWorld(at);
            for (int i = Math.Min(sub.Count, sub.System.Room); i > 0; i--) sub.System.Add(world, true);
        }
        links--;
    }

    void IMoving.Move(float delta)
    {
        if (WillBegin) Begin();
        isFresh = false;
        if (IsPaused) return;
        delta *= TimeScale;
        Age(delta);
        if (!isStopped && !isEmittingEnded) GiveBirth(delta);
        Measure();
    }

    void Age(float delta)
    {
        var fall = new Vector2(0, -Gravity * delta);
        for (int i = 0; i < Count;)
        {
            ref var it = ref particles[i];
            it.Age += delta;
            if (it.Age >= it.Lifetime)
            {
                var at = it.Position;
                it = particles[--Count];
                GiveTo(true, at);
                continue;
            }
            it.Velocity += fall;
            it.Position += it.Velocity * delta;
            it.Turn += it.Spin * (SpinOverLife?.At(it.Age / it.Lifetime) ?? 1) * delta;
            i++;
        }
    }

    void GiveBirth(float delta)
    {
        if (delayLeft > 0)
        {
            delayLeft -= delta;
            if (delayLeft > 0) return;
            delta = -delayLeft;
        }
        float from = time, to = time + delta;
        if (Emits)
        {
            due += Rate * (Loop ? delta : MathF.Min(delta, MathF.Max(Duration - from, 0)));
            int born = (int)MathF.Min(due, MostParticles);
            due = MathF.Min(due - born, 1);
            Emit(born);
        }
        EmitBursts(from, to);
        time = to;
        if (time < Duration) return;
        if (!Loop)
        {
            isEmittingEnded = true;
            return;
        }
        time = Duration > 0 ? time % Duration : 0;
        EmitBursts(0, time);
    }

    void EmitBursts(float from, float to)
    {
        if (!Emits) return;
        to = MathF.Min(to, MathF.Max(Duration, 0.001f));
        int left = Burst.MostRepeats;
        foreach (var burst in Bursts)
        {
            // What has been repeated thousands of times is not counted again in each frame.
            int i = burst.Gap > 0 ? (int)MathF.Max((from - burst.Time) / burst.Gap, 0) : 0;
            for (; i < burst.Repeats && burst.Time + i * burst.Gap is var at && at < to && Room > 0 && left-- > 0; i++)
                if (at >= from) Emit((int)MathF.Round(Between(burst.Count)));
        }
    }

    void Measure()
    {
        if (Count == 0)
        {
            covered = default;
            return;
        }
        Vector2 min = particles[0].Position, max = min;
        float largest = 0;
        foreach (ref readonly var it in Particles)
        {
            (min, max) = (Vector2.Min(min, it.Position), Vector2.Max(max, it.Position));
            largest = MathF.Max(largest, it.Size);
        }
        covered = Rect.FromCorners(min - new Vector2(largest), max + new Vector2(largest));
    }

    public override void Draw(Painter painter)
    {
        if (Count == 0) return;
        painter.Use(Material, Overrides);
        var sprite = Sprite ?? (dot is { Texture.IsDead: false } ? dot : dot = MakeDot());
        var texture = PictureOr(sprite.Texture);
        // A particle is as wide as its size, whatever the size of its sprite.
        float scale = sprite.PixelsPerUnit / Math.Max(sprite.Area.Width, 1);
        var shape = new Rect(sprite.Local.X * scale, sprite.Local.Y * scale, sprite.Local.Width * scale, sprite.Local.Height * scale);
        var world = InWorld ? Matrix3x2.Identity : Transform.World;
        float grow = InWorld ? 1 : MathF.Abs(Transform.WorldScale.Y);
        var (right, up) = (Vector2.UnitX, Vector2.UnitY);
        if (Alignment == ParticleAlignment.Local)
        {
            ref readonly var own = ref Transform.World;
            (right, up) = (Vector2.Normalize(new(own.M11, own.M12)), Vector2.Normalize(new(own.M21, own.M22)));
        }
        bool isLimited = Object.IsOfArchive;
        foreach (ref readonly var it in Particles)
        {
            float life = it.Age / it.Lifetime, size = it.Size * grow * (SizeOverLife?.At(life) ?? 1);
            if (size <= 0) continue;
            if (isLimited && !Overdraw.Use(this, size * size)) break;
            var color = it.Color * Color;
            if (ColorsOverLife.Count > 0) color *= Tints.At(ColorsOverLife, life);
            if (AlphaOverLife != null) color.A *= AlphaOverLife.At(life);
            var at = Vector2.Transform(it.Position, world);
            var (sin, cos) = MathF.SinCos(it.Turn * Num.Radians);
            Vector2 x = (right * cos + up * sin) * size, y = (up * cos - right * sin) * size;
            painter.Quad(new(x.X, x.Y, y.X, y.Y, at.X, at.Y), shape, texture, sprite.Uv, color.Packed);
        }
    }

    static Sprite MakeDot()
    {
        const int Side = 32;
        byte[] pixels = new byte[Side * Side * 4];
        for (int i = 0; i < pixels.Length; i++)
        {
            var at = new Vector2(i / 4 % Side + 0.5f, i / 4 / Side + 0.5f) / (Side / 2f) - Vector2.One;
            float light = Num.Clamp01(1 - at.Length());
            pixels[i] = (byte)(light * light * (3 - 2 * light) * 255);
        }
        return new(Texture.Of(Side, Side, true, pixels), new(0, 0, Side, Side), new(0.5f), Side);
    }
}
