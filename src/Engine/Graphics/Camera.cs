using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Shows a part of the world, in the window or in a texture.</summary>
public sealed class Camera : Component
{
    float size = 5;
    Camera? viewFrom;
    Action? onMoved;

    internal static void Join(Host host)
    {
        Bases.Clear();
        Views.Join(host);
    }

    /// <summary>All that exist, running or not.</summary>
    internal static List<Camera> Bases { get; } = [];

    /// <summary>The first running one tagged MainCamera.</summary>
    public static Camera? Main => Scenes.FindTagged("MainCamera")?.Get<Camera>() is { IsRunning: true } camera ? camera : null;

    /// <summary>Half its height in world units.</summary>
    public float Size
    {
        get => size;
        set
        {
            if (size == value || !(value > 0)) return;
            size = value;
            Moved.Raise();
        }
    }

    /// <summary>Another camera, whose place, turn and size this one always has.</summary>
    public Camera? ViewFrom
    {
        get => viewFrom;
        set
        {
            if (viewFrom == value) return;
            viewFrom?.Moved.Remove(Follow);
            viewFrom = value;
            if (value == null) return;
            value.Moved.Add(Follow);
            if (IsCreated) Follow();
        }
    }

    /// <summary>The layers that it draws.</summary>
    public uint Mask { get; set; } = uint.MaxValue;
    /// <summary>Filled in place of the window.</summary>
    public Texture? Target { get; set; }
    /// <summary>Cameras drawn over it, in order.</summary>
    public List<Camera> Stack { get; } = [];
    /// <summary>What it clears its picture to; a clear colour leaves what is in the window.</summary>
    public Color Background { get; set; } = Color.Black;

    public static event Action<Camera>? BeforeDraw;
    public static event Action<Camera>? AfterDraw;

    /// <summary>Raised at once when it moves, turns or changes its size.</summary>
    internal Signal Moved { get; } = new();

    /// <summary>The size of its picture in pixels.</summary>
    public Vector2 PixelSize => Target.IsAlive() ? new(Target.Width, Target.Height) : Screen.Size;
    public float Aspect => PixelSize.X / PixelSize.Y;

    protected override void OnCreated()
    {
        Bases.Add(this);
        onMoved = TellMoved;
        Transform.Moved += onMoved;
        if (viewFrom.IsAlive()) Follow();
        _ = Transform.World;
    }

    protected override void OnDestroyed()
    {
        Bases.Remove(this);
        Transform.Moved -= onMoved;
    }

    protected override void OnEnabled()
    {
        int at = Views.Cameras.Count;
        while (at > 0 && Views.Cameras[at - 1].Transform.TreeOrder > Transform.TreeOrder) at--;
        Views.Cameras.Insert(at, this);
    }

    protected override void OnDisabled() => Views.Cameras.Remove(this);

    void TellMoved()
    {
        _ = Transform.World;     // so that the next move is heard too
        Moved.Raise();
    }

    void Follow()
    {
        if (viewFrom is not { IsDead: false } other || IsDead) return;
        Transform.WorldPosition = other.Transform.WorldPosition;
        Transform.WorldTurn = other.Transform.WorldTurn;
        Size = other.Size;
    }

    /// <summary>From the world to -1..1 in the picture.</summary>
    internal Matrix3x2 View
    {
        get
        {
            var at = Transform.WorldPosition;
            var (sin, cos) = MathF.SinCos(-Transform.WorldTurn * Num.Radians);
            float x = 1 / (size * Aspect), y = 1 / size;
            return new(cos * x, sin * y, -sin * x, cos * y, (-at.X * cos + at.Y * sin) * x, (-at.X * sin - at.Y * cos) * y);
        }
    }

    /// <summary>A point in the picture, from 0 to 1; z is the way in front of the camera.</summary>
    public Vector3 WorldToView(Vector3 point)
    {
        var at = Vector2.Transform(new(point.X, point.Y), View);
        return new(at.X / 2 + 0.5f, at.Y / 2 + 0.5f, point.Z - Transform.WorldPosition.Z);
    }

    /// <summary>A point in pixels from the lower left; z below 0 is behind the camera.</summary>
    public Vector3 WorldToScreen(Vector3 point) => WorldToView(point) * new Vector3(PixelSize, 1);

    /// <summary>The point of the world under a pixel, z in front of the camera.</summary>
    public Vector3 ScreenToWorld(Vector3 point)
    {
        if (!Matrix3x2.Invert(View, out var back)) return Transform.WorldPosition;
        var at = Vector2.Transform(new(point.X / PixelSize.X * 2 - 1, point.Y / PixelSize.Y * 2 - 1), back);
        return new(at, Transform.WorldPosition.Z + point.Z);
    }

    /// <summary>Draws its picture with those stacked on it.</summary>
    internal void Render(Painter painter, GlContext? context)
    {
        Render(painter, context, this);
        foreach (var camera in Stack)
            if (camera.IsAlive() && camera.IsRunning) camera.Render(painter, context, this);
    }

    /// <summary>Draws over what is in the window already.</summary>
    internal void RenderOver(Painter painter, GlContext? context) => Render(painter, context, null);

    void Render(Painter painter, GlContext? context, Camera? below)
    {
        BeforeDraw?.Invoke(this);
        var target = (below ?? this).Target.OrNull();
        uint framebuffer = context == null ? 0 : target?.Framebuffer(context.Gl) ?? context.Framebuffer;
        var pixels = target == null ? Screen.Size : new Vector2(target.Width, target.Height);
        var view = View;
        painter.Begin(framebuffer, (int)pixels.X, (int)pixels.Y, view);
        if (below == this && (target != null || Background.A > 0)) painter.Clear(Background);
        painter.Layers = Mask;
        float halfY = size, halfX = size * Aspect, turn = Transform.WorldTurn * Num.Radians;
        float cos = MathF.Abs(MathF.Cos(turn)), sin = MathF.Abs(MathF.Sin(turn));
        var half = new Vector2(halfX * cos + halfY * sin, halfX * sin + halfY * cos);
        var at = Transform.WorldPosition;
        DrawList.Root.Draw(painter, new(new(at.X - half.X, at.Y - half.Y, half.X * 2, half.Y * 2), Mask, at.Z, false));
        painter.End();
        target?.Changed();
        AfterDraw?.Invoke(this);
    }
}
