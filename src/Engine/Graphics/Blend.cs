namespace Everglow.Engine.Graphics;

/// <summary>How colours join what is there already. With Keep the shader itself says how much of that stays.</summary>
public enum Blend { Normal, Add, Multiply, Screen, Replace, Keep }
