namespace Everglow.Engine.Graphics;

/// <summary>How new colours are combined with those below. With Keep the shader itself decides how much of those stays.</summary>
public enum Blend { Normal, Add, Multiply, Screen, Replace, Keep }
