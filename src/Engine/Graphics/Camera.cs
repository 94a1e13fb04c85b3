using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Shows a part of the world, in the window or in a texture.</summary>
[ForArchives]
public sealed class Camera : Component
{
    /// <summary>How many may run when a map adds one: each draws the whole view anew.</summary>
    const int MostWithArchives = 40;
    static readonly Rect Whole = new(0, 0, 1, 1);

    float size = 5;
    Camera? viewFrom;
    Texture? partPicture;
    static Camera? drawing;
    Pictures? pictures;

    internal static void Join(Host host)
    {
        All.Clear();
        BeforeDraw.Clear();
        AfterDraw.Clear();
        Views.Join(host);
    }

    /// <summary>All cameras of the scene, running or not.</summary>
    internal static List<Camera> All { get; } = [];

    /// <summary>The first running camera tagged MainCamera.</summary>
    public static Camera? Main => Scenes.FindTagged("MainCamera")?.Get<Camera>() is { IsRunning: true } camera ? camera : null;

    /// <summary>Half the height of its view in world units.</summary>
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

    /// <summary>A camera to copy position, rotation, size and part of the window from, continuously.</summary>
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
    /// <summary>The texture that it draws into instead of the window.</summary>
    public Texture? Target
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Moved.Raise();
        }
    }

    /// <summary>The part of the window, or of its target, that it fills: from 0 to 1, from the lower left.</summary>
    public Rect Part
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Moved.Raise();
        }
    } = Whole;

    /// <summary>Cameras drawn over it, in order.</summary>
    public List<Camera> Stack { get; } = [];
    /// <summary>What the background is filled with; a clear colour leaves what is in the window.</summary>
    public Color Background { get; set; } = Color.Black;
    /// <summary>Whether something hides its whole image, so that only its background and its stack are drawn.</summary>
    public bool IsCovered { get; set; }

    /// <summary>Whether the running <see cref="PostVolume"/> affects its image, before the cameras of its stack are drawn.</summary>
    public bool PostEffects { get; set; }
    /// <summary>Whether colours brighter than white are kept for the effects.</summary>
    public bool HalfFloat { get; set; }
    /// <summary>Quality of the antialiasing, from 0 to 3.</summary>
    public int Smoothing { get; set; }

    public static Signal<Camera> BeforeDraw { get; } = new();
    public static Signal<Camera> AfterDraw { get; } = new();

    /// <summary>Raised at once when its position, rotation, size or its part of the window changes.</summary>
    internal Signal Moved { get; } = new();

    /// <summary>The size of its image in pixels.</summary>
    public Vector2 PixelSize => Pixels.Size;

    /// <summary>Where its image lies in the window, or in its target.</summary>
    Rect Pixels
    {
        get
        {
            var all = Target.IsAlive() ? new(Target.Width, Target.Height) : Screen.Size;
            if (Part == Whole) return new(0, 0, all.X, all.Y);
            var min = Vector2.Clamp(Vector2.Round(Part.Min * all), Vector2.Zero, all - Vector2.One);
            return Rect.FromCorners(min, Vector2.Clamp(Vector2.Round(Part.Max * all), min + Vector2.One, all));
        }
    }

    /// <summary>Whether a pixel belongs to its image.</summary>
    internal bool Covers(Vector2 pixel) => Pixels.Contains(pixel);

    public float Aspect => PixelSize.X / PixelSize.Y;

    protected override void OnCreated()
    {
        All.Add(this);
        Transform.Watch(TellMoved);
        if (viewFrom.IsAlive()) Follow();
        _ = Transform.World;
    }

    protected override void OnDestroyed()
    {
        All.Remove(this);
        Host.Current.Watchers.RemoveAll(watcher => watcher.Moved == TellMoved);
        partPicture?.DestroyNow();
        if (pictures == null || GlContext.Current is not { } context) return;
        using var use = context.Use();
        pictures.Free(context.Gl);
    }

    protected override void OnEnabled()
    {
        int at = Views.Cameras.Count;
        if (Object.IsOfArchive && at >= MostWithArchives)
        {
            if (Host.Current.Stopped.Add(nameof(Camera))) Log.Error($"{Host.PlaceOf(this)} shows nothing: there are too many cameras");
            Enabled = false;
            return;
        }
        while (at > 0 && Views.Cameras[at - 1].Transform.TreeOrder > Transform.TreeOrder) at--;
        Views.Cameras.Insert(at, this);
    }

    protected override void OnDisabled() => Views.Cameras.Remove(this);

    void TellMoved()
    {
        _ = Transform.World;     // a read transform reports its next move again
        Moved.Raise();
    }

    void Follow()
    {
        if (viewFrom is not { IsDead: false } other || IsDead) return;
        Transform.WorldPosition = other.Transform.WorldPosition;
        Transform.WorldTurn = other.Transform.WorldTurn;
        Size = other.Size;
        Part = other.Part;
    }

    /// <summary>From world coordinates to -1..1 in the image.</summary>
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

    /// <summary>The position of a world point in the image, from 0 to 1; z is the distance in front of the camera.</summary>
    public Vector3 WorldToView(Vector3 point)
    {
        var at = Vector2.Transform(new(point.X, point.Y), View);
        return new(at.X / 2 + 0.5f, at.Y / 2 + 0.5f, point.Z - Transform.WorldPosition.Z);
    }

    /// <summary>The position of a world point in pixels from the lower left; z below 0 is behind the camera.</summary>
    public Vector3 WorldToScreen(Vector3 point)
    {
        var pixels = Pixels;
        return WorldToView(point) * new Vector3(pixels.Size, 1) + new Vector3(pixels.Min, 0);
    }

    /// <summary>The point of the world under a pixel, z in front of the camera.</summary>
    public Vector3 ScreenToWorld(Vector3 point)
    {
        if (!Matrix3x2.Invert(View, out var back)) return Transform.WorldPosition;
        var pixels = Pixels;
        var at = Vector2.Transform((new Vector2(point.X, point.Y) - pixels.Min) / pixels.Size * 2 - Vector2.One, back);
        return new(at, Transform.WorldPosition.Z + point.Z);
    }

    /// <summary>Whether another camera draws it over its own image.</summary>
    public bool IsStacked
    {
        get
        {
            foreach (var other in All)
                if (other.IsRunning && other.Stack.Contains(this)) return true;
            return false;
        }
    }

    /// <summary>Draws a material over the whole image; for listeners of <see cref="AfterDraw"/>.</summary>
    public void Cover(Material material)
    {
        if (drawing != this || !Matrix3x2.Invert(View, out var back)) return;
        var painter = Painter.Current;
        painter.Use(material);
        painter.Quad(back, new(-1, -1, 2, 2), Texture.White, new(0, 0, 1, 1), uint.MaxValue);
        painter.End();
    }

    /// <summary>Draws now, and only these, active or not, in this order. Only for cameras with a target.</summary>
    public void DrawNow(IEnumerable<Renderer> items)
    {
        if (!Target.IsAlive() || GlContext.Current is not { } context) return;
        using var use = context.Use();
        var painter = Painter.Current;
        painter.Begin(Target.Framebuffer(context.Gl), Target.Width, Target.Height, View);
        painter.Clear(Background);
        foreach (var item in items) item.Draw(painter);
        painter.End();
        Target.Changed();
    }

    /// <summary>Draws its image, then the cameras of its stack.</summary>
    internal void Render(Painter painter, GlContext? context)
    {
        var target = Target.OrNull();
        var (width, height) = target == null ? (Screen.Width, Screen.Height) : (target.Width, target.Height);
        uint end = context == null ? 0 : target?.Framebuffer(context.Gl) ?? context.Framebuffer;
        if (Part == Whole || context == null) Render(painter, context, end, width, height, target != null);
        else
        {
            var pixels = Pixels;
            partPicture = Pictures.Fit(partPicture, (int)pixels.Width, (int)pixels.Height, false);
            Render(painter, context, partPicture.Framebuffer(context.Gl), partPicture.Width, partPicture.Height, true);
            PostDrawing.Copy(painter, partPicture, end, width, height, pixels);
        }
        target?.Changed();
    }

    void Render(Painter painter, GlContext? context, uint end, int width, int height, bool isOwn)
    {
        bool clears = isOwn || Background.A > 0, hasEffects = PostEffects && PostDrawing.IsNeeded;
        int samples = Smoothing <= 0 ? 0 : 1 << Math.Min(Smoothing, 3);
        if (context == null || (samples == 0 && !hasEffects))
        {
            Draw(painter, end, width, height, clears);
            DrawStack(painter, end, width, height);
            return;
        }
        var gl = context.Gl;
        pictures ??= new();
        pictures.Fit(gl, width, height, samples, HalfFloat && hasEffects);
        uint smooth = pictures.Smooth;
        if (isOwn || Background.A < 1)
        {
            painter.Begin(end, width, height, Matrix3x2.Identity);
            if (isOwn) painter.Clear(Color.Clear);
        }
        Draw(painter, smooth != 0 ? smooth : pictures.Plain.Framebuffer(gl), width, height, true);
        if (hasEffects)
        {
            if (smooth != 0)
            {
                pictures.Join(gl);
                painter.Begin(smooth, width, height, Matrix3x2.Identity);
                painter.Clear(Color.Clear);
            }
            PostDrawing.Draw(painter, gl, pictures.Plain, smooth != 0 ? smooth : end, width, height);
        }
        DrawStack(painter, smooth != 0 ? smooth : end, width, height);
        if (smooth != 0)
        {
            pictures.Join(gl);
            PostDrawing.Copy(painter, pictures.Plain, end, width, height, new(0, 0, width, height));
        }
    }

    void DrawStack(Painter painter, uint framebuffer, int width, int height)
    {
        foreach (var camera in Stack)
            if (camera.IsAlive() && camera.IsRunning) camera.Draw(painter, framebuffer, width, height, false);
    }

    /// <summary>Draws everything in its view into a framebuffer.</summary>
    internal void Draw(Painter painter, uint framebuffer, int width, int height, bool clears)
    {
        drawing = this;
        BeforeDraw.Raise(this);
        painter.Begin(framebuffer, width, height, View);
        if (clears) painter.Clear(Background);
        painter.Layers = Mask;
        float turn = Transform.WorldTurn * Num.Radians, cos = MathF.Abs(MathF.Cos(turn)), sin = MathF.Abs(MathF.Sin(turn));
        float halfX = size * Aspect, halfY = size;
        var half = new Vector2(halfX * cos + halfY * sin, halfX * sin + halfY * cos);
        var at = Transform.WorldPosition;
        bool isMain = this == Main;
        var area = new Rect(at.X - half.X, at.Y - half.Y, half.X * 2, half.Y * 2);
        if (!IsCovered) DrawList.Root.Draw(painter, new(area, Mask, at.Z, DrawStage.Cameras, DrawStage.Cameras, isMain));
        if (isMain) Debug.Draw(painter, size / height);
        painter.End();
        AfterDraw.Raise(this);
        drawing = null;
    }
}
