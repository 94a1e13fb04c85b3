namespace Everglow.Engine.Graphics;

/// <summary>How colours join what is there already.</summary>
public enum Blend { Normal, Add, Multiply, Screen, Replace }
