using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

public enum PointerButton { Left, Right, Middle }

/// <summary>An object under the pointer.</summary>
public readonly record struct UiHit(SceneObject Object, Canvas Canvas, Camera? Camera);

/// <summary>The state of a pointer, passed to all handlers.</summary>
public sealed class PointerEvent
{
    const double LongPress = 0.5;

    /// <summary>Mouse: -1 left, -2 right, -3 middle; fingers from 0; <see cref="UiPointer.Led"/>.</summary>
    public int Id { get; set; } = -1;
    public PointerButton Button { get; set; }
    /// <summary>Seconds since the button went down.</summary>
    public double Held { get; set; }
    /// <summary>Whether its pointer has no other buttons, as a finger has none.</summary>
    public bool HasOneButton => Id is >= 0 or UiPointer.Led;
    /// <summary>What a click counts as, where the right button does something: a finger that was held stands for it.</summary>
    public PointerButton ClickedAs => HasOneButton && Held > LongPress ? PointerButton.Right : Button;
    /// <summary>In pixels, like <see cref="Delta"/> and <see cref="PressPosition"/>.</summary>
    public Vector2 Position { get; set; }
    public Vector2 Delta { get; set; }
    public Vector2 PressPosition { get; set; }
    /// <summary>1 for each notch of the wheel.</summary>
    public Vector2 Scroll { get; set; }
    public int Clicks { get; set; }
    /// <summary>Whether releasing the button now would be a click.</summary>
    public bool CanClick { get; set; }
    public bool IsDragging { get; set; }
    /// <summary>Set by a handler that keeps the event from those after it on the same object.</summary>
    public bool IsUsed { get; set; }
    public SceneObject? Entered { get; set; }
    public SceneObject? Pressed { get; set; }
    /// <summary>The topmost object when the button was pressed.</summary>
    public SceneObject? RawPressed { get; set; }
    public SceneObject? Dragged { get; set; }
    /// <summary>Everything under the pointer, topmost first.</summary>
    public List<UiHit> Hits { get; } = [];
}
