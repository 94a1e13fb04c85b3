using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Silk.NET.OpenGL;

namespace Everglow.Engine.Graphics;

/// <summary>Draws all cameras, once a frame.</summary>
static class Views
{
    static readonly List<Camera> Last = [];

    public static List<Camera> Cameras { get; } = [];

    /// <summary>Renderers that a camera has begun to see in this frame.</summary>
    public static List<Renderer> JustShown { get; } = [];

    public static void Join(Host host)
    {
        GlContext.Join(host);
        Cameras.Clear();
        JustShown.Clear();
        DrawList.Reset();
        Debug.Clear();
        PostVolume.Reset();
        ParticleSystem.Reset();
        TrailRenderer.Reset();
        Movement.Join(host);
        Screen.Resized.Add(TellResized);
        host.At(FrameStep.Draw, DrawAll);
    }

    static void TellResized()
    {
        for (int i = 0; i < Cameras.Count; i++)
            if (Cameras[i].Target == null) Cameras[i].Moved.Raise();
    }

    static void DrawAll()
    {
        if (GlContext.Current is not { } context)
        {
            DrawWith(null);
            return;
        }
        using var use = context.Use();
        Texture.RestUnused(Host.Current.Clock.Real);
        Texture.DeleteAbandoned(context.Gl);
        DrawWith(context);
    }

    /// <summary>See <see cref="Screen.Photograph"/>.</summary>
    public static Texture? Photograph(bool withOverlays)
    {
        if (GlContext.Current is not { } context) return null;
        using var use = context.Use();
        var picture = new Texture(Screen.Width, Screen.Height, false);
        uint own = context.Framebuffer;
        context.Framebuffer = picture.Framebuffer(context.Gl);
        try { DrawPicture(context, true, withOverlays); }
        finally { context.Framebuffer = own; }
        return picture;
    }

    static void DrawWith(GlContext? context)
    {
        DrawPicture(context, Screen.IsWatched);
        Debug.Age();
        for (int i = 0; i < JustShown.Count; i++) JustShown[i].Shown.Raise();
        JustShown.Clear();
    }

    static void DrawPicture(GlContext? context, bool isWatched, bool withOverlays = true)
    {
        var painter = Painter.Current;
        (painter.BatchCount, painter.QuadCount) = (0, 0);
        DrawList.Refresh();
        for (int i = 0; i < Cameras.Count; i++)
            if (Cameras[i].Target.IsAlive() && !Cameras[i].IsStacked) Render(Cameras[i], painter, context);
        if (!isWatched) context?.Gl.Enable(EnableCap.RasterizerDiscard);
        painter.Begin(context?.Framebuffer ?? 0, Screen.Width, Screen.Height, Matrix3x2.Identity);
        painter.Clear(Color.Black);
        Last.Clear();
        for (int i = 0; i < Cameras.Count; i++)
        {
            var camera = Cameras[i];
            if (camera.Target.IsAlive() || camera.IsStacked) continue;
            if (IsLeftAlone(camera)) Last.Add(camera);
            else Render(camera, painter, context);
        }
        foreach (var camera in Last) camera.Draw(painter, context?.Framebuffer ?? 0, Screen.Width, Screen.Height, false);
        if (withOverlays) DrawOverlays(painter, context, DrawStage.Overlays, DrawStage.Last);
        else DrawOverlays(painter, context, DrawStage.Foremost, DrawStage.Foremost);
        painter.End();
        if (!isWatched) context?.Gl.Disable(EnableCap.RasterizerDiscard);
    }

    // What fails in one view, such as that of a map, must not hide the interface.
    static void Render(Camera camera, Painter painter, GlContext? context)
    {
        try { camera.Render(painter, context); }
        catch (Exception error)
        {
            Host.Report(camera, "draw", error);
            painter.Recorder = null;
        }
    }

    /// <summary>The position of a camera in the draw order of the window, higher numbers on top; -1 when it does not draw there.</summary>
    public static int PlaceOf(Camera camera)
    {
        const int Room = 1000;          // for the cameras of one stack
        if (!camera.IsRunning || camera.Target.IsAlive()) return -1;
        bool isStacked = false;
        for (int i = 0; i < Cameras.Count; i++)
            if (Cameras[i].Stack.IndexOf(camera) is var at and >= 0)
            {
                if (!Cameras[i].Target.IsAlive()) return (i + 1) * Room + at + 1;
                isStacked = true;
            }
        return isStacked ? -1 : ((IsLeftAlone(camera) ? Cameras.Count : Cameras.IndexOf(camera)) + 1) * Room;
    }

    // A camera whose base camera is disabled draws over everything else.
    static bool IsLeftAlone(Camera camera)
    {
        foreach (var other in Camera.All)
            if (other.Stack.Contains(camera)) return true;
        return false;
    }

    static void DrawOverlays(Painter painter, GlContext? context, DrawStage from, DrawStage to)
    {
        var size = Screen.Size;
        painter.Begin(context?.Framebuffer ?? 0, Screen.Width, Screen.Height, new(2 / size.X, 0, 0, 2 / size.Y, -1, -1));
        painter.Layers = uint.MaxValue;
        DrawList.Root.Draw(painter, new(new(0, 0, size.X, size.Y), uint.MaxValue, float.MinValue, from, to));
    }
}
