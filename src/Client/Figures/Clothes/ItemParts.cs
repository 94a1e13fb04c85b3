using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Parts with the data that they were made from.</summary>
public abstract class NamedSlots : ItemSlots
{
    public string Name = "", prefabPath = "", bundleName = "";
}

/// <summary>The parts of a helmet or of hair.</summary>
public sealed class HeadSlots : NamedSlots
{
    public static readonly string[] parts = ["helm", "fronthair", "fronthairskin", "backhair", "backhairskin"];
    static readonly string[] Accepted = [.. parts, "earskin", "backearskin"];

    /// <summary>Adds a part by the name of its sprite.</summary>
    public void SetSprite(Sprite sprite)
    {
        Log.Info("Setting up sprite: " + sprite.Name);
        string name = sprite.Name.ToLowerInvariant();
        if (Accepted.Contains(name)) slots.Add(SpriteSlot.Create(Enum.Parse<Slot>(name), sprite));
    }
}

/// <summary>The parts of a weapon.</summary>
public sealed class WeaponSlots : NamedSlots
{
    public static readonly string[] parts = ["weapon", "backweapon"];

    public Sprite? weapon, backweapon;

    /// <summary>Without a weapon there is nothing to show.</summary>
    public void setDefaultSprites()
    {
        weapon = Dot();
        backweapon = Dot();
        slots.Add(SpriteSlot.Create(Slot.weapon, weapon));
        slots.Add(SpriteSlot.Create(Slot.backweapon, backweapon));
    }

    static Sprite Dot() => new(Texture.White, new(0, 0, 1, 1), default);
}

/// <summary>The parts of a cape.</summary>
public sealed class CapeSlots : NamedSlots
{
    public static readonly string[] parts = ["cape", "cape_walk"];

    public Sprite? cape, cape_walk;
}

/// <summary>The sprites of an armour, each by the name of its part.</summary>
public sealed class Armor : Component
{
    public static readonly string[] parts =
    [
        "chest", "chestskin", "frontshoulder", "frontshoulderskin", "fronthand", "fronthandskin", "frontthigh", "frontthighskin", "frontshin", "frontshinskin", "frontfoot",
        "frontfootskin", "idlefoot", "idlefootskin", "backshoulder", "backhand", "backthigh", "backshin", "backfoot", "hip", "robe", "backrobe",
    ];

    public string bundleName = "", prefabPath = "";
    public Sprite? Chest, ChestSkin, FrontShoulder, FrontShoulderSkin, FrontHand, FrontHandSkin, FrontThigh, FrontThighSkin, FrontShin, FrontShinSkin, FrontFoot,
        FrontFootSkin, IdleFoot, IdleFootSkin, BackShoulder, BackHand, BackThigh, BackShin, BackFoot, Hip, Robe, BackRobe;

    public void SetSprite(Sprite sprite)
    {
        string name = sprite.Name.ToLowerInvariant();
        if (parts.Contains(name)) typeof(Armor).GetField(name, System.Reflection.BindingFlags.IgnoreCase | System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.Public)!.SetValue(this, sprite);
    }
}

/// <summary>Whether an armour has a face of its own.</summary>
public sealed class ArmorBundler : Component
{
    public bool AddDefaultFaceSlots = true;
    public ItemSlots? DefaultFaceSlots;
}

/// <summary>The sprites of a helmet.</summary>
public sealed class HelmItem : Component
{
    public Sprite? helm, fronthairskin, fronthair, backhair, backhairskin;
}

/// <summary>The objects of a head.</summary>
public sealed class HeadItemGameObject : Component
{
    public SceneObject? helmGO, fronthairGO, backhairGO, headGO, eyescolorGO, eyeslightGO;
    public bool HeadMorph;
}

/// <summary>One style of hair.</summary>
public sealed record HairObjectData(int ID, string Name, string Filename, ItemSlots Slots)
{
    public EquipSpots EquipSpot => EquipSpots.Head;
}

/// <summary>Names a weapon and its two parts.</summary>
public sealed record WeaponBundleDefinition(string Name, string weapon, string backweapon);

/// <summary>Names a cape and its two parts.</summary>
public sealed record CapeBundleDefinition(string Name, string cape, string cape_walk);

/// <summary>Marks the object of an item.</summary>
public sealed class ItemGO : Component;

/// <summary>Marks an object whose sprite is replaced.</summary>
public sealed class SpriteReplacer : Component;

/// <summary>Copies the sprites of another figure once: its "eyes" to the own "eyes_clone".</summary>
public sealed class CloneBone : Component
{
    public SceneObject? Clone;
    readonly List<SpriteRenderer> ClonedSprites = [], MySprites = [];

    protected override void OnEnabled()
    {
        MySprites.Clear();
        Object.GetAllBelow(MySprites, true);
        if (!Clone.IsAlive() || ClonedSprites.Count > 0) return;
        Clone.GetAllBelow(ClonedSprites, true);
        foreach (var sprite in ClonedSprites)
            if (MySprites.FindLast(own => own.Object.Name == sprite.Object.Name + "_clone") is { } own) own.Sprite = sprite.Sprite;
    }
}

/// <summary>Draws another texture instead of that of its sprite.</summary>
public sealed class RememberTexture : Component
{
    public Texture? myTex;
    SpriteRenderer? mySpriteRenderer;

    protected override void OnStart()
    {
        mySpriteRenderer = Object.Get<SpriteRenderer>();
        OnEnabled();
    }

    protected override void OnEnabled()
    {
        if (myTex != null) mySpriteRenderer?.Override("_MainTex", myTex);
    }
}

/// <summary>Keeps its object at the position of another one.</summary>
public sealed class SnapPositionToGameObejct : Component
{
    public SceneObject? target;

    protected override void OnUpdate()
    {
        if (target.IsAlive()) Transform.WorldPosition = target.Transform.WorldPosition;
    }
}
