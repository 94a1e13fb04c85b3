namespace Everglow.Engine.Graphics;

public enum ShaderValueKind { Number, Vector, Color, Row, Texture }

/// <summary>A value that a shader takes from its material.</summary>
public sealed record ShaderValue(string Name, ShaderValueKind Kind);
