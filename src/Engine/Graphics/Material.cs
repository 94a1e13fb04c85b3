using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Graphics;

/// <summary>A shader with its values.</summary>
public sealed class Material : IFieldsRead
{
    readonly Dictionary<string, MaterialValue> values = [];
    string shader = "Default";

    /// <summary>The name of a file in Shaders.</summary>
    public string Shader
    {
        get => shader;
        set
        {
            shader = value;
            Program = null;
        }
    }

    public Blend Blend { get; set; }

    /// <summary>Starting values, for material files.</summary>
    public List<MaterialField> Values = [];

    internal ShaderProgram? Program;
    internal IReadOnlyDictionary<string, MaterialValue> All => values;

    public bool Has(string name) => values.ContainsKey(name);
    public void Set(string name, float value) => values[name] = new(new Vector4(value, 0, 0, 0), 1);
    public void Set(string name, Vector4 value) => values[name] = new(value, 4);
    public void Set(string name, Vector4[] value) => values[name] = new(default, 0, value);
    public void Set(string name, Color value) => values[name] = new(value.ToVector(), 4);
    public void Set(string name, Texture value) => values[name] = new(default, 0, Texture: value);
    public float GetFloat(string name) => values.TryGetValue(name, out var value) ? value.Number.X : 0;
    public Vector4 GetVector(string name) => values.TryGetValue(name, out var value) ? value.Number : default;

    public Material Copy()
    {
        var copy = new Material { Shader = Shader, Blend = Blend };
        foreach (var (name, value) in values) copy.values[name] = value;
        return copy;
    }

    void IFieldsRead.OnFieldsRead()
    {
        foreach (var field in Values)
            if (field.Texture != null) Set(field.Name, field.Texture);
            else if (field.Color is { } color) Set(field.Name, color);
            else if (field.Vector is { } vector) Set(field.Name, vector);
            else Set(field.Name, field.Number);
    }
}

/// <summary>One value of a material file.</summary>
public sealed class MaterialField
{
    public string Name = "";
    public float Number;
    public Vector4? Vector;
    public Color? Color;
    public Texture? Texture;
}

/// <summary>A number, a vector, a row of vectors or a texture.</summary>
readonly record struct MaterialValue(Vector4 Number, int Size, Vector4[]? Many = null, Texture? Texture = null);
