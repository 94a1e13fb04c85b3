using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Figures;

// Its sprites are drawn in grey; here they get the six colours.
[ForArchives]
public sealed partial class CustomizableCharacter
{
    readonly List<Material> instantiatedMaterials = [];
    Material? CCMaterial;
    readonly DrawnClothes armor = new(), head = new(), cape = new();

    /// <summary>The texture that was composed for the present armour.</summary>
    public Texture? destTex => armor.Picture;

    /// <summary>Colours the armour that has just been put on.</summary>
    public void setupArmor(ItemSlots? list)
    {
        if (list == null) return;
        instantiatedMaterials.Clear();
        if (SkipComposite)
        {
            ApplyCCMaterial(list);
            OnSetupComplete?.Invoke();
        }
        else if (existingBones != null)
        {
            var renderers = GetSlotRenderers(existingBones);
            armor.Draw(this, list, part => renderers.GetValueOrDefault(part.slot), isDrawn =>
            {
                if (!isDrawn) ApplyCCMaterial(list);
                OnSetupComplete?.Invoke();
            });
        }
    }

    /// <summary>Composes textures for head and cape too, so that the whole figure needs no material of its own.</summary>
    void DrawHead()
    {
        if (!SkipComposite && Object.Find("HelmData")?.Get<ItemSlots>() is { } list)
            head.Draw(this, list,
                part => boneSlotMap!.GetValueOrDefault(part.slot)?.Object.Find(part.slot.ToString())?.Get<SpriteRenderer>(), null);
    }

    void DrawCape()
    {
        if (!SkipComposite && Object.Find("Bones/CapeBone")?.Transform.Children is [var worn, ..]
            && worn.Object.Get<ItemSlots>() is { } list)
            cape.Draw(this, list, part => worn.OrNull()?.Object.Find(part.slot.ToString())?.Get<SpriteRenderer>(), null);
    }

    /// <summary>Lets a copy of this figure keep its textures when this one changes clothes.</summary>
    public void KeepPicturesFor(SceneObject copy)
    {
        armor.KeepFor(copy);
        head.KeepFor(copy);
        cape.KeepFor(copy);
    }

    void ReleaseComposite()
    {
        armor.Release();
        head.Release();
        cape.Release();
    }

    /// <summary>Gives every part with a mask a material of its own.</summary>
    public void ApplyCCMaterial(ItemSlots? list)
    {
        if (list == null || existingBones == null) return;
        var renderers = GetSlotRenderers(existingBones);
        foreach (var part in list.slots)
            if (part is { CCMask: { } mask, sprite: { } sprite } && renderers.TryGetValue(part.slot, out var renderer))
                ApplyMaterialColor(renderer, sprite.Texture, mask);
    }

    public void ApplyMaterialColor(SpriteRenderer renderer, Texture main, Texture mask)
    {
        var material = CreateTrackedMaterial();
        renderer.Material = material;
        material.Set("_MainTex", main);
        material.Set("_CMTex", mask);
        if (renderer.Sprite is { } sprite)
            material.Set("_AtlasPosition", new Vector4(sprite.Area.X, sprite.Area.Y, sprite.Area.Width, sprite.Area.Height));
        SetColors(material, ArmorColor);
        if (Object.Get<SkinGradient>() is not { } gradient) return;
        (gradient.material, gradient.skinColor) = (material, ArmorColor.Skin);
        material.Set("_SkinGradient", gradient.skinGradientTexture);
    }

    static void SetColors(Material material, in EntityArmorColor colors)
    {
        material.Set("_SkinColor", colors.Skin);
        material.Set("_HairColor", colors.Hair);
        material.Set("_EyeColor", colors.Eyes);
        material.Set("_BaseColor", colors.Base);
        material.Set("_TrimColor", colors.Trim);
        material.Set("_AccessoryColor", colors.Accessory);
    }

    public Material CreateTrackedMaterial()
    {
        CCMaterial ??= Library.Load<Material>("Materials/CC6ColorMask") ?? new();
        var made = CCMaterial.Copy();
        instantiatedMaterials.Add(made);
        return made;
    }

    /// <summary>No longer recolours a material that none of its parts has any more.</summary>
    internal void Forget(Material? material)
    {
        if (material != null) instantiatedMaterials.Remove(material);
    }

    public void ClearTrackedMaterials() => instantiatedMaterials.Clear();

    public void ApplyCapeColors()
    {
        if (Object.Find("Bones/CapeBone")?.Transform.Children is [var cape, ..]) ApplyCapeColors(cape.Object);
    }

    public void ApplyCapeColors(SceneObject? cape)
    {
        ColorCape(cape);
        DrawCape();
    }

    /// <summary>Gives a cape that this figure need not wear its colours.</summary>
    public void ColorCape(SceneObject? cape)
    {
        if (cape?.Get<ItemSlots>() is not { } list) return;
        foreach (var part in list.slots)
            if (part is { CCMask: { } mask, sprite: { } sprite }
                && cape.Find(part.slot.ToString())?.Get<SpriteRenderer>() is { Sprite: not null } renderer)
                ApplyMaterialColor(renderer, sprite.Texture, mask);
    }

    /// <summary>Applies new colours at once, except on an armour that was composed as one texture.</summary>
    public void RefreshColors()
    {
        var gradient = Object.Get<SkinGradient>();
        if (gradient != null) gradient.skinColor = ArmorColor.Skin;
        foreach (var material in instantiatedMaterials)
        {
            SetColors(material, ArmorColor);
            if (gradient != null) material.Set("_SkinGradient", gradient.skinGradientTexture);
        }
        var all = new List<SpriteRenderer>();
        Object.GetAllBelow(all, true);
        foreach (var sprite in all)
            if (sprite.Material is { Shader: "Sprites/6 Color Mask RT" } shared && !instantiatedMaterials.Contains(shared))
                SetColors(shared, ArmorColor);
        SetEyeColors();
        DrawHead();
        DrawCape();
    }

    public void SetEyeColors() => SetSlotColors(EyeSlots, ArmorColor.Eyes);

    /// <summary>Tints the parts of these names; their opacity stays.</summary>
    public void SetSlotColors(IReadOnlyList<Slot>? slots, Color color)
    {
        if (slots == null) return;
        var names = slots.Select(slot => slot.ToString()).ToHashSet();
        var all = new List<SpriteRenderer>();
        Object.GetAllBelow(all, true);
        foreach (var sprite in all)
            if (names.Contains(sprite.Object.Name)) sprite.Color = color.WithAlpha(sprite.Color.A);
    }
}
