using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>A shader with the values of its parameters.</summary>
public sealed class Material
{
    string shader = Graphics.Shader.DefaultName;

    /// <summary>The shader's name below "Shaders".</summary>
    public string Shader
    {
        get => shader;
        set
        {
            Painter.BeforeChange(Values);
            shader = value;
        }
    }

    public Blend Blend { get; set; }
    internal MaterialValues Values { get; private init; } = new();

    /// <summary>Whether the shader has a parameter of that name.</summary>
    public bool Has(string name) => Graphics.Shader.Find(Shader).Has(name);

    /// <summary>The parameters of the shader.</summary>
    public IReadOnlyList<ShaderValue> Properties => Graphics.Shader.Find(Shader).Values;

    public void Set(string name, float value) => Values.Set(name, new(new Vector4(value, 0, 0, 0)));
    public void Set(string name, Vector4 value) => Values.Set(name, new(value));
    public void Set(string name, Vector4[] value) => Values.Set(name, new(default, value));
    public void Set(string name, Color value) => Values.Set(name, new(value.ToVector()));
    public void Set(string name, Texture? value) => Values.Set(name, new(default, null, value));

    public float Number(string name) => Find(name).Vector.X;
    public Color Color(string name) => Find(name).Vector is var v ? new(v.X, v.Y, v.Z, v.W) : default;
    public Texture? Texture(string name) => Find(name).Texture;

    MaterialValue Find(string name) => Values.TryGet(name, out var value) ? value : Graphics.Shader.Find(Shader).FirstValue(name);

    public Material Copy() => new() { shader = shader, Blend = Blend, Values = Values.Copy() };
}
