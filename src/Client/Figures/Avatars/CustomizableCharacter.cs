using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>A humanoid's skeleton, and the parts attached to it.</summary>
public sealed partial class CustomizableCharacter : Component
{
    static readonly Slot[] HeadParts = [Slot.helm, Slot.fronthair, Slot.backhair];

    public static IReadOnlyList<Slot> SkinSlots { get; } =
    [
        Slot.chestskin, Slot.hipskin, Slot.frontthighskin, Slot.frontshinskin, Slot.idlefootskin, Slot.frontfootskin, Slot.headskin,
        Slot.earskin, Slot.backearskin, Slot.frontshoulderskin, Slot.fronthandskin,
    ];
    public static IReadOnlyList<Slot> ArmorSlots { get; } =
    [
        Slot.chestskin, Slot.chest, Slot.hip, Slot.hipskin, Slot.frontthighskin, Slot.frontthigh, Slot.frontshinskin, Slot.frontshin,
        Slot.idlefootskin, Slot.idlefoot, Slot.frontfootskin, Slot.frontfoot, Slot.frontshoulderskin, Slot.frontshoulder,
        Slot.fronthandskin, Slot.fronthand, Slot.robe, Slot.backrobe, Slot.backshoulder, Slot.backhand, Slot.backthigh, Slot.backshin,
        Slot.backfoot,
    ];
    public static IReadOnlyList<Slot> EyeSlots { get; } = [Slot.eyeslight, Slot.eyescolor];
    public static IReadOnlyList<Slot> HairSlots { get; } = [Slot.backhairskin, Slot.fronthairskin];

    Dictionary<Slot, Transform>? boneSlotMap;
    readonly List<SceneObject> loadedArmorGOs = [];
    Transform? existingBones, helmPlace, backPlace;

    /// <summary>Where a pet appears and where it follows to.</summary>
    public SceneObject? PetAttach;
    /// <summary>Colours by materials, which can change all the time, instead of one composed texture.</summary>
    public bool SkipComposite;
    [CodeOnly] public EntityArmorColor ArmorColor;
    /// <summary>Raised when an armour is on, colours included.</summary>
    [CodeOnly] public Action? OnSetupComplete;
    [CodeOnly] public StateMachine? CapeState { get; private set; }

    public void Init()
    {
        existingBones = Object.Find("Bones")?.Transform;
        var bones = new List<CustomizableSlot>();
        existingBones?.Object.GetAllBelow(bones, true);
        boneSlotMap = new(bones.Count);
        foreach (var bone in bones)
        {
            boneSlotMap[bone.slot] = bone.Transform;
            if (bone.spriteRenderer is { } own) own.Enabled = false;
        }
    }

    public void Init(Action? onComplete)
    {
        Init();
        Object.Name = "actor";
        OnSetupComplete = onComplete;
    }

    /// <summary>The renderer of each part below an object.</summary>
    public static Dictionary<Slot, SpriteRenderer> GetSlotRenderers(Transform root)
    {
        var found = new List<CustomizableSlot>();
        root.Object.GetAllBelow(found, true);
        var map = new Dictionary<Slot, SpriteRenderer>();
        foreach (var slot in found)
            if (slot.spriteRenderer is { } renderer) map[slot.slot] = renderer;
        return map;
    }

    public void SetBoneVisibility(string boneName, bool shown)
    {
        if (Object.Find(boneName) is { } bone) bone.IsActive = shown;
    }

    public void setActive(bool shown)
    {
        if (existingBones != null) existingBones.Object.IsActive = shown;
    }

    /// <summary>Replaces the armour.</summary>
    public void LoadArmorSlots(Template? armor)
    {
        if (armor == null || boneSlotMap == null) return;
        var copy = armor.Instantiate();
        Dictionary<Slot, SceneObject> objects;
        ItemSlots list;
        try { (list, objects) = PartsOf(copy, armor.Name); }
        catch
        {
            copy.DestroyNow();
            throw;
        }
        foreach (var worn in loadedArmorGOs) worn.OrNull()?.DestroyNow();
        loadedArmorGOs.Clear();
        Object.Find("ArmorData")?.DestroyNow();
        foreach (var part in list.slots)
        {
            if (!objects.TryGetValue(part.slot, out var it) || !boneSlotMap.TryGetValue(part.slot, out var bone)) continue;
            Hang(it, bone);
            loadedArmorGOs.Add(it);
        }
        KeepData(copy, "ArmorData");
        copy.Transform.ClearChildren();
        setupArmor(list);
    }

    /// <summary>Checks an armour before any part of it is attached.</summary>
    static (ItemSlots, Dictionary<Slot, SceneObject>) PartsOf(SceneObject armor, string name)
    {
        var list = armor.Get<ItemSlots>() ?? throw new InvalidOperationException($"{name} has no list of its parts");
        var slots = new List<CustomizableSlot>();
        armor.GetAllBelow(slots, true);
        var objects = new Dictionary<Slot, SceneObject>();
        foreach (var slot in slots)
            if (!objects.TryAdd(slot.slot, slot.Object)) throw new InvalidOperationException($"{name} has two parts for {slot.slot}");
        if (!list.slots.Exists(part => part.sprite != null && objects.ContainsKey(part.slot)))
            throw new InvalidOperationException($"{name} has no parts to put on");
        return (list, objects);
    }

    /// <summary>Puts a helmet or hair on.</summary>
    public void setupHelm(Template? helm)
    {
        if (helm == null || boneSlotMap == null) return;
        Object.Find("HelmData")?.DestroyNow();
        var copy = helm.Instantiate();
        var list = copy.Get<ItemSlots>();
        // Also the places that the new one leaves free: not every hairstyle has a back.
        foreach (var slot in HeadParts)
            if (boneSlotMap.TryGetValue(slot, out var place)) Empty(place);
        foreach (var slot in HeadParts)
        {
            if (copy.Find(slot.ToString()) is not { } it) continue;
            if (!boneSlotMap.TryGetValue(slot, out var bone))
            {
                Log.Error($"No target bone found for helm slot {slot}");
                continue;
            }
            Hang(it, bone);
            Util.SetLayerRecursively(it, bone.Object.Layer);
            if (slot == Slot.helm) helmPlace = bone;
            if (list == null) throw new InvalidOperationException($"{helm.Name} has no list of its parts");
            if (list.slots.Find(part => part.slot == slot) is { CCMask: { } mask, sprite: { } sprite }
                && it.Get<SpriteRenderer>() is { } renderer)
                ApplyMaterialColor(renderer, sprite.Texture, mask);
        }
        KeepData(copy, "HelmData");
        DrawHead();
    }

    void Empty(Transform bone)
    {
        foreach (var former in bone.Children) Forget(former.Object.Get<SpriteRenderer>()?.Material);
        bone.ClearChildren();
    }

    static void Hang(SceneObject it, Transform bone)
    {
        // The children of a part are parts themselves, with bones of their own.
        for (int i = it.Transform.Children.Count - 1; i >= 0; i--) it.Transform.Children[i].SetParent(it.Transform.Parent);
        it.Transform.SetParent(bone, false);
        (it.Transform.Position, it.Transform.Angles, it.Transform.Scale) = (default, default, System.Numerics.Vector3.One);
    }

    void KeepData(SceneObject copy, string name)
    {
        copy.Transform.SetParent(Transform, false);
        copy.IsActive = false;
        copy.Name = name;
    }

    public SceneObject? GetHelmPlace() => helmPlace?.Object;
    public SceneObject? GetBackPlace() => backPlace?.Object;

    /// <summary>Puts a cape on; each of its children is one way in which it hangs.</summary>
    public void setupBack(Template? cape)
    {
        if (cape == null || Object.Find("Bones/CapeBone") is not { } bone) return;
        bone.Transform.ClearChildren();
        var it = cape.Instantiate(bone.Transform);
        (it.Transform.Position, it.Transform.Angles, it.Transform.Scale) = (default, default, System.Numerics.Vector3.One);
        Util.SetLayerRecursively(it, bone.Layer);
        ApplyCapeColors(it);
        CapeState = it.Add<StateMachine>();
        CapeState.AllowReentry = true;
        CapeState.Default = it.Transform.Children is [var first, ..] ? first.Object : null;
        backPlace = CapeState.Default?.Transform;
        foreach (var child in it.Transform.Children) child.Object.IsActive = false;
        CapeState.Begin();
    }

    public void SetCape(string state)
    {
        if (CapeState.IsAlive() && CapeState.Current?.Name != state) CapeState.Change(state);
    }

    /// <summary>Puts a weapon into the hand, and some kinds into the other one too.</summary>
    public void LoadWeapon(iType itemType, Template? weapon, Template? back)
    {
        if (weapon == null) return;
        if (boneSlotMap?.GetValueOrDefault(Slot.weapon) is not { } bone)
            throw new InvalidOperationException("the figure has no place for a weapon");
        bone.ClearChildren();
        var it = weapon.Instantiate();
        if (it.Get<WeaponSlots>()?.First is { } sprite)
            it.Add<SpriteRenderer>().Sprite = sprite;
        it.Transform.SetParent(bone, false);
        if (itemType == iType.Gauntlet)
        {
            (it.Transform.Position, it.Transform.Angles) = (new(0.67f, -0.53f, 0), new(0, 0, 54));
            if (bone.Object.Get<SortingGroup>() is { } group) group.Order = 44;
        }
        Util.SetLayerRecursively(it, bone.Object.Layer);
        if (itemType is not (iType.Gauntlet or iType.Dagger) || boneSlotMap.GetValueOrDefault(Slot.backweapon) is not { } other) return;
        other.ClearChildren();
        var second = back?.Instantiate() ?? it.Clone();
        second.Transform.SetParent(other, false);
        if (back != null && second.Get<SpriteRenderer>() == null && second.Get<WeaponSlots>()?.Second is { } own)
            second.Add<SpriteRenderer>().Sprite = own;
        if (other.Object.Get<SortingGroup>() is { } order) order.Order = itemType == iType.Gauntlet ? 6 : 4;
        Util.SetLayerRecursively(second, other.Object.Layer);
    }

    public void ClearWeapon()
    {
        boneSlotMap?.GetValueOrDefault(Slot.weapon)?.ClearChildren();
        boneSlotMap?.GetValueOrDefault(Slot.backweapon)?.ClearChildren();
    }

    /// <summary>An inactive copy of the whole figure, with its cape at rest.</summary>
    public SceneObject Clone()
    {
        var copy = Object.Clone(null, false);
        KeepPicturesFor(copy);
        copy.Find("Bones/CapeBone")?.GetBelow<StateMachine>(true)?.Change("cape");
        return copy;
    }

    public void setupCC() => SetEyeColors();

    protected override void OnDestroyed()
    {
        ReleaseComposite();
        instantiatedMaterials.Clear();
        OnSetupComplete = null;
    }
}
