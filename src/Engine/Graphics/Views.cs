using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Draws the pictures of all cameras, once a frame.</summary>
static class Views
{
    static readonly List<Camera> Last = [];

    public static List<Camera> Cameras { get; } = [];

    /// <summary>Renderers that came into view in this frame.</summary>
    public static List<Renderer> JustShown { get; } = [];

    public static void Join(Host host)
    {
        GlContext.Join(host);
        Cameras.Clear();
        JustShown.Clear();
        DrawList.Reset();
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
        Texture.DeleteAbandoned(context.Gl);
        DrawWith(context);
    }

    static void DrawWith(GlContext? context)
    {
        var painter = Painter.Current;
        (painter.BatchCount, painter.QuadCount) = (0, 0);
        DrawList.Refresh();
        for (int i = 0; i < Cameras.Count; i++)
            if (Cameras[i].Target != null && !IsStacked(Cameras[i], true)) Cameras[i].Render(painter, context);
        painter.Begin(context?.Framebuffer ?? 0, Screen.Width, Screen.Height, Matrix3x2.Identity);
        painter.Clear(Color.Black);
        Last.Clear();
        for (int i = 0; i < Cameras.Count; i++)
        {
            var camera = Cameras[i];
            if (camera.Target != null || IsStacked(camera, true)) continue;
            if (IsStacked(camera, false)) Last.Add(camera);
            else camera.Render(painter, context);
        }
        foreach (var camera in Last) camera.RenderOver(painter, context);
        DrawOverlays(painter, context);
        painter.End();
        for (int i = 0; i < JustShown.Count; i++) JustShown[i].Shown.Raise();
        JustShown.Clear();
    }

    static bool IsStacked(Camera camera, bool running)
    {
        foreach (var other in Camera.Bases)
            if (other.Stack.Contains(camera) && (!running || other.IsRunning)) return true;
        return false;
    }

    static void DrawOverlays(Painter painter, GlContext? context)
    {
        var size = Screen.Size;
        painter.Begin(context?.Framebuffer ?? 0, Screen.Width, Screen.Height, new(2 / size.X, 0, 0, 2 / size.Y, -1, -1));
        painter.Layers = uint.MaxValue;
        DrawList.Root.Draw(painter, new(new(0, 0, size.X, size.Y), uint.MaxValue, float.MinValue, true));
    }
}
