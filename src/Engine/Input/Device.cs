namespace Everglow.Engine.Input;

/// <summary>Something with controls.</summary>
public abstract class Device
{
    public string Name { get; internal set; } = "";
}
