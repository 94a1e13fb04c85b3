/*
 * Swaps the material of the sprite renderer beside it for a copy and writes the listed values into
 * that copy, so that other users of the material keep theirs. OnEnabled makes the copy and
 * OnDisabled puts the source back. The lists are read only on enabling, so a later change to them
 * shows after the component has been disabled and enabled again.
 */
using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Gives one sprite its own values for the shader of a material that it shares with others.</summary>
[LooksOnly, ForArchives]
public sealed class SpriteMaterialPropertyExposer : Component
{
    [ForArchives]
    public sealed class ColorProperty
    {
        public string name = "";
        public Color value;
    }

    [ForArchives]
    public sealed class FloatProperty
    {
        public string name = "";
        public float value;
    }

    [ForArchives]
    public sealed class VectorProperty
    {
        public string name = "";
        public Vector4 value;
    }

    [ForArchives]
    public sealed class TextureProperty
    {
        public string name = "";
        public Texture? value;
    }

    [ForArchives]
    public sealed class MaterialProperties
    {
        /// <summary>The shader that the values are for; with another one they do not count.</summary>
        public string? shaderName;
        /// <summary>Kept for content only: sprites are drawn in the order of their layers.</summary>
        public int renderQueue;
        public List<ColorProperty> colors = [];
        public List<FloatProperty> floats = [];
        public List<VectorProperty> vectors = [];
        public List<TextureProperty> textures = [];
    }

    public MaterialProperties properties = new();
    SpriteRenderer? spriteRenderer;
    Material? sourceMaterial, runtimeMaterial;

    protected override void OnEnabled()
    {
        spriteRenderer = Object.Get<SpriteRenderer>();
        BuildRuntimeMaterial();
    }

    void BuildRuntimeMaterial()
    {
        // Kept from the first time on, so enabling again starts from the same source and not from
        // whatever the renderer carries by then.
        sourceMaterial ??= spriteRenderer?.Material;
        if (spriteRenderer == null || sourceMaterial == null) return;
        spriteRenderer.Material = runtimeMaterial = sourceMaterial.Copy();
        // Without a shader name the values apply to any shader. If the name differs, the sprite
        // still gets its copy, but with the values of the source.
        if (properties.shaderName == null || properties.shaderName == sourceMaterial.Shader) ApplyProperties(runtimeMaterial);
    }

    /// <summary>
    /// Writes in list order, colours first and textures last, so a name that is listed twice is set
    /// twice.
    /// </summary>
    void ApplyProperties(Material own)
    {
        foreach (var it in properties.colors) own.Set(it.name, it.value);
        foreach (var it in properties.floats) own.Set(it.name, it.value);
        foreach (var it in properties.vectors) own.Set(it.name, it.value);
        foreach (var it in properties.textures) own.Set(it.name, it.value);
    }

    protected override void OnDisabled()
    {
        // Puts the source back only if the renderer still has this copy; a material that something
        // else assigned meanwhile is left alone.
        if (spriteRenderer.IsAlive() && spriteRenderer.Material == runtimeMaterial) spriteRenderer.Material = sourceMaterial;
        runtimeMaterial = null;
    }
}
