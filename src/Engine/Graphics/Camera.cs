using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Shows a part of the world, in the window or in a texture.</summary>
public sealed class Camera : Component
{
    internal static void Join(Host host) { }
    public static Camera? Main => Scenes.FindTagged("MainCamera")?.Get<Camera>();
    /// <summary>Half its height in world units.</summary>
    public float Size { get; set; } = 5;
    public Camera? ViewFrom { get; set; }
    public uint Mask { get; set; } = uint.MaxValue;
    public Texture? Target { get; set; }
    public List<Camera> Stack { get; } = [];
    public Color Background { get; set; } = Color.Black;
#pragma warning disable CS0067
    public static event Action<Camera>? BeforeDraw;
    public static event Action<Camera>? AfterDraw;
    /// <summary>Raised at once when it moves, turns or changes its size.</summary>
    internal Signal Moved { get; } = new();
    public Vector3 WorldToScreen(Vector3 point) => point;
    public Vector3 ScreenToWorld(Vector3 point) => point;
    public Vector3 WorldToView(Vector3 point) => point;
}
