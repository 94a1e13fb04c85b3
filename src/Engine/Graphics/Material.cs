using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>A shader with its values.</summary>
public sealed class Material
{
    public string Shader { get; set; } = "Default";
    public bool Has(string name) => false;
    public void Set(string name, float value) { }
    public void Set(string name, Vector4 value) { }
    public void Set(string name, Vector4[] value) { }
    public void Set(string name, Color value) { }
    public void Set(string name, Texture value) { }
    public Material Copy() => new() { Shader = Shader };
}
