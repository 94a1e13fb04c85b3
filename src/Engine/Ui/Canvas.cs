using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

public enum CanvasMode { Camera, Overlay, World }

/// <summary>The root of an interface, or a part of it with its own draw order: one item of the draw queue.</summary>
[ForArchives]
public sealed class Canvas : Drawable
{
    CanvasMode mode;
    Camera? camera, followed;
    float distance = 1, scale = 1;
    uint layers;
    (int, int) layersAt = (-1, 0);

    internal static List<Canvas> Running { get; } = [];

    public CanvasMode Mode
    {
        get => mode;
        set
        {
            mode = value;
            Fit();
        }
    }

    /// <summary>The camera in front of which it is drawn; by default that of the object "UI Camera", then the main camera.</summary>
    public Camera? Camera
    {
        get => camera;
        set
        {
            camera = value;
            Fit();
        }
    }

    /// <summary>Distance in front of the camera; a canvas with a distance below 0 is behind it and not visible.</summary>
    public float Distance
    {
        get => distance;
        set
        {
            distance = value;
            Fit();
        }
    }

    /// <summary>Pixels per unit.</summary>
    public float Scale => Root == this ? scale : Root.scale;
    /// <summary>For a canvas inside another one: makes it an item of the draw queue of its own.</summary>
    public bool OwnOrder { get; set => Show(ref field, value); }
    public bool TakesPointer { get; set; } = true;
    public UiRect Rect => Object.Transform as UiRect ?? (UiRect)Object.Add(typeof(UiRect));
    public Canvas Root => Rect.RootCanvas ?? this;
    public bool IsRoot => Root == this;

    protected internal override bool IsItem => OwnOrder || IsRoot;
    protected internal override bool IsGround => true;
    internal override DrawStage Stage =>
        Root is { mode: CanvasMode.Overlay } root ? root.Foremost?.Stage ?? DrawStage.Overlays : DrawStage.Cameras;
    internal Foremost? Foremost { get; set; }

    /// <summary>The camera that draws it; null for an overlay.</summary>
    internal Camera? Seen
    {
        get
        {
            var root = Root;
            if (root.mode == CanvasMode.Overlay) return null;
            if (root.camera.OrNull() is { } own) return own;
            var usual = Scenes.Find("UI Camera")?.Get<Camera>();
            bool draws = usual != null && (usual.Mask & 1u << root.Object.Layer) != 0;
            return draws ? usual : Graphics.Camera.Main ?? usual;
        }
    }

    private protected override void Switched()
    {
        base.Switched();
        Rect.Canvas = IsOn ? this : null;
        layersAt = (-1, 0);
        if (IsOn)
        {
            Running.Add(this);
            Fit();
            return;
        }
        Running.Remove(this);
        Follow(null);
    }

    protected override void OnDestroyed() => Follow(null);

    void Follow(Camera? next)
    {
        if (followed == next) return;
        followed?.Moved.Remove(Fit);
        followed = next;
        next?.Moved.Add(Fit);
    }

    /// <summary>Adapts its size to the view; called at once when the camera or the window changes.</summary>
    internal void Fit()
    {
        if (!IsOn || !IsRoot || mode == CanvasMode.World) return;
        var view = Seen;
        var pixels = view?.PixelSize ?? Screen.Size;
        if (pixels.X < 1 || pixels.Y < 1) return;
        scale = Object.Get<CanvasScaler>() is { IsRunning: true } scaler ? scaler.ScaleFor(pixels) : 1;
        var rect = Rect;
        var size = pixels / scale;
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (new(0.5f), new(0.5f), new(0.5f));
        if (mode == CanvasMode.Overlay)
        {
            Follow(null);
            Put(rect, new(pixels / 2, 0), 0, scale, size);
            return;
        }
        Follow(view);
        if (view == null)
        {
            rect.SizeDelta = size;
            return;
        }
        Put(rect, view.Transform.WorldPosition + new Vector3(0, 0, distance), view.Transform.WorldTurn, 2 * view.Size / size.Y, size);
    }

    static void Put(UiRect rect, Vector3 at, float turn, float scale, Vector2 size)
    {
        var above = rect.Parent?.WorldScale ?? Vector3.One;
        rect.Scale = new(scale / above.X, scale / above.Y, 1);
        rect.WorldTurn = turn;
        rect.WorldPosition = at;
        rect.SizeDelta = size;
    }

    /// <summary>Adapts the size of all canvases, after the window was resized.</summary>
    internal static void FitAll()
    {
        for (int i = 0; i < Running.Count; i++) Running[i].Fit();
    }

    /// <summary>Updates canvases whose camera was added or removed.</summary>
    internal static void FindCameras()
    {
        for (int i = 0; i < Running.Count; i++)
        {
            var canvas = Running[i];
            if (canvas.mode == CanvasMode.Camera && canvas.IsRoot && (canvas.followed == null || canvas.followed != canvas.Seen))
                canvas.Fit();
        }
    }

    public Vector2 ScreenToWorld(Vector2 screen)
    {
        if (Seen is not { } view) return screen;
        var world = view.ScreenToWorld(new(screen, 0));
        return new(world.X, world.Y);
    }

    public Vector2 WorldToScreen(Vector2 world)
    {
        if (Seen is not { } view) return world;
        var screen = view.WorldToScreen(new(world, 0));
        return new(screen.X, screen.Y);
    }

    public override void Draw(Painter painter)
    {
        if ((mode == CanvasMode.Camera && distance < 0) || (painter.Layers & Layers) == 0) return;
        new CanvasWalk(painter).Draw(Rect, GroupAlpha());
    }

    /// <summary>The layers of everything in it, and perhaps of what was there before: other cameras need not walk through it.</summary>
    uint Layers
    {
        get
        {
            var now = (Host.Current.LayerVersion, Host.Current.BranchVersion);
            if (layersAt != now) (layersAt, layers) = (now, LayersBelow(Rect));
            return layers;
        }
    }

    static uint LayersBelow(Transform at)
    {
        uint found = at is UiRect { Graphics.Count: > 0 } ? 1u << at.Object.Layer : 0;
        foreach (var child in at.ChildList) found |= LayersBelow(child);
        return found;
    }

    /// <summary>Tells the canvases above a graphic that was switched on.</summary>
    internal static void Welcome(Graphic graphic)
    {
        for (Transform? at = graphic.Rect; at != null; at = at.Parent)
            if (at is UiRect { Canvas: { } canvas }) canvas.layers |= 1u << graphic.Object.Layer;
    }

    float GroupAlpha()
    {
        float alpha = 1;
        for (var at = Transform.Parent; at != null; at = at.Parent)
            if (at is UiRect { Group: { } group })
            {
                alpha *= group.Alpha;
                if (group.IgnoreParents) break;
            }
        return alpha;
    }
}
