using System.Runtime.InteropServices;

namespace Everglow.Engine.Graphics;

/// <summary>A vertex; the colour is premultiplied, red in the lowest byte.</summary>
[StructLayout(LayoutKind.Sequential)]
public record struct Vertex(float X, float Y, float U, float V, uint Color);
