/*
 * Colours the figure's armour and cape, either through one composited picture or through a mask
 * material on each part. setupArmor picks the way: Composite waits over several frames for an
 * atlas and then hands its sprites to the slot renderers, while ApplyCCMaterial goes through
 * ApplyMaterialColor at once. Both read ArmorColor. Material copies are remembered in
 * instantiatedMaterials so that RefreshColors can recolour them in place; a composited picture
 * takes its colours when it is requested, so new ones need another setupArmor.
 */
using System.Numerics;
using Everglow.Assets.Compositing;
using Everglow.Core.Util;
using Everglow.Engine.Graphics;

namespace Everglow.Entities.Avatars;

// Its pictures are drawn in grey; here they take the six colours.
public sealed partial class CustomizableCharacter
{
    readonly List<Material> instantiatedMaterials = [];
    Material? CCMaterial;
    /// <summary>
    /// The atlas on show, and the one still being drawn. The second is a field and not just a local
    /// of the routine, so that it can still be released when the routine is stopped halfway.
    /// </summary>
    CompositedAtlas? composite, coming;

    /// <summary>The picture that was drawn for the present armour.</summary>
    public Texture? destTex => composite?.Picture;

    /// <summary>Colours the armour that has just been put on.</summary>
    public void setupArmor(ItemSlots? list)
    {
        if (list == null) return;
        // An earlier Composite that is still waiting would otherwise go on and swap in the atlas
        // of the former armour.
        StopRoutines();
        instantiatedMaterials.Clear();
        if (!SkipComposite)
        {
            Run(Composite(list));
            return;
        }
        ApplyCCMaterial(list);
        OnSetupComplete?.Invoke();
    }

    IEnumerator<Wait> Composite(ItemSlots list)
    {
        // An empty list, or a first part without a sprite, ends the routine here: the picture on
        // show stays and OnSetupComplete is not invoked.
        if (list.slots is not [{ sprite: not null }, ..]) yield break;
        // The old picture stays until the new one is there.
        coming?.Release();
        var next = coming = CompositedAtlas.Get(list, ArmorColor);
        // At least one frame in any case, so that head, weapon and cape are on when the figure shows.
        do yield return Wait.NextFrame;
        while (!next.IsReady);
        // Released only now that the new atlas is ready; the renderers get their new sprites below
        // without another wait in between.
        composite?.Release();
        (composite, coming) = (next, null);
        var renderers = GetSlotRenderers(existingBones!);
        foreach (var part in list.slots)
            if (part.sprite != null && renderers.TryGetValue(part.slot, out var renderer)) renderer.Sprite = composite.SpriteFor(part.sprite);
        OnSetupComplete?.Invoke();
    }

    void ReleaseComposite()
    {
        composite?.Release();
        coming?.Release();
        (composite, coming) = (null, null);
    }

    /// <summary>Gives every part with a mask a material of its own.</summary>
    public void ApplyCCMaterial(ItemSlots? list)
    {
        // Without bones there are no renderers to look up, so nothing is coloured.
        if (list == null || existingBones == null) return;
        var renderers = GetSlotRenderers(existingBones);
        foreach (var part in list.slots)
            if (part is { CCMask: { } mask, sprite: { } sprite } && renderers.TryGetValue(part.slot, out var renderer)) ApplyMaterialColor(renderer, sprite.Texture, mask);
    }

    public void ApplyMaterialColor(SpriteRenderer renderer, Texture main, Texture mask)
    {
        var material = CreateTrackedMaterial();
        renderer.Material = material;
        material.Set("_MainTex", main);
        material.Set("_CMTex", mask);
        // The mask shader is given the sprite's rectangle within its texture as x, y, width and
        // height; a renderer without a sprite leaves this unset.
        if (renderer.Sprite is { } sprite) material.Set("_AtlasPosition", new Vector4(sprite.Area.X, sprite.Area.Y, sprite.Area.Width, sprite.Area.Height));
        SetColors(material, ArmorColor);
        // Figures without a SkinGradient stop here, so whatever each material needs must be set
        // above this line.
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
        // The base material is loaded once per figure, with a blank one if loading gives null.
        // Callers get a copy, so colours set on it do not reach the base.
        CCMaterial ??= Library.Load<Material>("Materials/CC6ColorMask") ?? new();
        var made = CCMaterial.Copy();
        instantiatedMaterials.Add(made);
        return made;
    }

    /// <summary>
    /// Only forgets the copies; renderers that use them keep them, but the first loop of
    /// RefreshColors no longer reaches them.
    /// </summary>
    public void ClearTrackedMaterials() => instantiatedMaterials.Clear();

    public void ApplyCapeColors()
    {
        if (Object.Find("Bones/CapeBone")?.Transform.Children is [var cape, ..]) ApplyCapeColors(cape.Object);
    }

    public void ApplyCapeColors(SceneObject? cape)
    {
        // The cape carries its own ItemSlots, and each part is matched to the child named after
        // its slot. Children whose renderer has no sprite yet are passed over.
        if (cape?.Get<ItemSlots>() is not { } list) return;
        foreach (var part in list.slots)
            if (part is { CCMask: { } mask, sprite: { } sprite } && cape.Find(part.slot.ToString())?.Get<SpriteRenderer>() is { Sprite: not null } renderer)
                ApplyMaterialColor(renderer, sprite.Texture, mask);
    }

    /// <summary>Shows new colours at once, except on an armour that was drawn as one picture.</summary>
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
        // Second pass for renderers whose material has the mask shader but was not made by
        // CreateTrackedMaterial; tracked ones were coloured above.
        foreach (var sprite in all)
            if (sprite.Material is { Shader: "Sprites/6 Color Mask RT" } shared && !instantiatedMaterials.Contains(shared)) SetColors(shared, ArmorColor);
        SetEyeColors();
    }

    public void SetEyeColors() => SetSlotColors(EyeSlots, ArmorColor.Eyes);

    /// <summary>Tints the parts of these names; how clear they are stays.</summary>
    public void SetSlotColors(IReadOnlyList<Slot>? slots, Color color)
    {
        if (slots == null) return;
        // Slots are matched by object name, so a renderer is tinted only if its object is named
        // exactly like the slot.
        var names = slots.Select(slot => slot.ToString()).ToHashSet();
        var all = new List<SpriteRenderer>();
        Object.GetAllBelow(all, true);
        foreach (var sprite in all)
            if (names.Contains(sprite.Object.Name)) sprite.Color = color.WithAlpha(sprite.Color.A);
    }
}
