namespace Everglow.Core;

/// <summary>Marks a component that only places or adorns what is seen. It needs nothing of the game, and runs in the gallery too.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class LooksOnlyAttribute : Attribute;
