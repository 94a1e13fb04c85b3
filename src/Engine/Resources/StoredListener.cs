using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>A listener that a template has set on a signal.</summary>
public sealed class StoredListener(Component target, string method)
{
    public Component Target { get; } = target;
    public string Method { get; } = method;
    public bool IsOn { get; set; } = true;

    internal void Call() { }
    internal void Call<T>(T value) { }
}
