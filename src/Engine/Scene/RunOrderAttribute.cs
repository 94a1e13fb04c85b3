namespace Everglow.Engine.Scene;

/// <summary>Moves a component class forward (below 0) or back in update and late update.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RunOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
