using System.Numerics;

namespace Everglow.Engine.Input;

public sealed class Mouse : Device
{
    /// <summary>In pixels from the window's lower left corner.</summary>
    public Vector2 Position { get; internal set; }
    public Vector2 Delta { get; internal set; }
    public Vector2 Wheel { get; internal set; }
}
