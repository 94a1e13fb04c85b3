namespace Everglow.Engine.Scene;

/// <summary>Runs OnUpdate and OnLateUpdate of a class earlier (below 0) or later than those of others.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RunOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
