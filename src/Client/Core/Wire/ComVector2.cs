using System.Numerics;
using Newtonsoft.Json;

namespace Everglow.Core;

/// <summary>A position or direction in a message.</summary>
public sealed class ComVector2
{
    public float x;
    public float y;

    [JsonConstructor] public ComVector2() { }
    public ComVector2(float x, float y) => (this.x, this.y) = (x, y);
    public ComVector2(float x, float y, float z) : this(x, y) { }

    public static implicit operator Vector2(ComVector2 it) => new(it.x, it.y);
    public static implicit operator ComVector2(Vector2 it) => new(it.X, it.Y);
    public static ComVector2 operator +(ComVector2 a, ComVector2 b) => new(a.x + b.x, a.y + b.y);
}
