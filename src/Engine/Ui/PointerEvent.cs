using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

public enum PointerButton { Left, Right, Middle }

/// <summary>Something that lies under the pointer.</summary>
public readonly record struct UiHit(SceneObject Object, Canvas Canvas, Camera? Camera);

/// <summary>What a pointer is doing.</summary>
public sealed class PointerEvent
{
    /// <summary>Mouse: -1 left, -2 right, -3 middle; fingers from 0.</summary>
    public int Id { get; set; } = -1;
    public PointerButton Button { get; set; }
    /// <summary>In pixels, like <see cref="Delta"/> and <see cref="PressPosition"/>.</summary>
    public Vector2 Position { get; set; }
    public Vector2 Delta { get; set; }
    public Vector2 PressPosition { get; set; }
    /// <summary>1 a notch.</summary>
    public Vector2 Scroll { get; set; }
    public int Clicks { get; set; }
    /// <summary>Whether letting go may still be a click.</summary>
    public bool CanClick { get; set; }
    public bool IsDragging { get; set; }
    public bool IsUsed { get; set; }
    public SceneObject? Entered { get; set; }
    public SceneObject? Pressed { get; set; }
    /// <summary>What lay under the pointer when it went down.</summary>
    public SceneObject? RawPressed { get; set; }
    public SceneObject? Dragged { get; set; }
    /// <summary>Everything under the pointer, top first.</summary>
    public List<UiHit> Hits { get; } = [];
}
