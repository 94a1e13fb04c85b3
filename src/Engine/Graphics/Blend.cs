namespace Everglow.Engine.Graphics;

/// <summary>How new colours mix with those below.</summary>
public enum Blend { Alpha, Add, Multiply, Screen }
