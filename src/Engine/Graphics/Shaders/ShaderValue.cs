namespace Everglow.Engine.Graphics;

public enum ShaderValueKind { Number, Vector, Color, Row, Texture }

/// <summary>A parameter of a shader that materials can set.</summary>
public sealed record ShaderValue(string Name, ShaderValueKind Kind);
