using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Graphics;

/// <summary>Reads materials: the root names the shader and the blend mode, every other attribute is a parameter of the shader.</summary>
static class MaterialReader
{
    public static Material Read(FileElement root)
    {
        var material = new Material { Shader = root.Find("Shader") ?? Shader.DefaultName };
        if (Shader.Find(material.Shader) == Shader.Default
            && !material.Shader.Equals(Shader.DefaultName, StringComparison.OrdinalIgnoreCase))
            throw new FormatException($"there is no shader '{material.Shader}'");
        if (root.Find("Blend") is { } blend)
            material.Blend = root.Try(() => ValueReader.TryRead(blend, typeof(Blend), out object? known) ? (Blend)known! : default);
        foreach (string name in root.Attributes)
            if (name is not ("Shader" or "Blend")) root.Try(() => Set(root, material, name, root.Text(name)));
        return material;
    }

    static void Set(FileElement root, Material material, string name, string text)
    {
        var known = material.Properties.FirstOrDefault(value => value.Name == name)
            ?? throw new FormatException($"shader '{material.Shader}' has no value "
                + $"'{name}'.{Suggest.From(name, material.Properties.Select(value => value.Name))}");
        switch (known.Kind)
        {
            case ShaderValueKind.Number:
                material.Set(name, ValueReader.Number(text));
                break;
            case ShaderValueKind.Texture:
                material.Set(name, (Texture?)root.Load(typeof(Texture), text));
                break;
            case ShaderValueKind.Color:
                material.Set(name, Color.Parse(text));
                break;
            case ShaderValueKind.Row:
                float[] all = ValueReader.Numbers(text, 4, 4096);
                material.Set(name, [.. all.Chunk(4).Select(four => new Vector4(four))]);
                break;
            default:
                float[] numbers = ValueReader.Numbers(text, 1, 4);
                Array.Resize(ref numbers, 4);
                material.Set(name, new Vector4(numbers));
                break;
        }
    }
}
