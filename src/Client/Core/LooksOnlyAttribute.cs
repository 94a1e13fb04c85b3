namespace Everglow.Core;

/// <summary>Marks a component that only places or decorates what is drawn.</summary>
/// <remarks>It needs nothing of the game, and runs in the gallery too.</remarks>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class LooksOnlyAttribute : Attribute;
