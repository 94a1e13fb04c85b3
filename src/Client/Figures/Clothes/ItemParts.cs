using System.Reflection;
using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Parts with the data that they were made from.</summary>
public abstract class NamedSlots : ItemSlots
{
    public string Name = "", prefabPath = "", bundleName = "";
}

/// <summary>The parts of a helmet or of hair.</summary>
[ForArchives]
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
[ForArchives]
public sealed class WeaponSlots : NamedSlots
{
    public static readonly string[] parts = ["weapon", "backweapon"];

    public Sprite? weapon, backweapon;

    /// <summary>What the first hand holds, whichever way the template names it.</summary>
    public Sprite? First => weapon ?? Find(Slot.weapon);
    /// <summary>What the second hand holds.</summary>
    public Sprite? Second => backweapon ?? Find(Slot.backweapon) ?? First;

    Sprite? Find(Slot part) => slots.Find(it => it.slot == part)?.sprite;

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
[ForArchives]
public sealed class CapeSlots : NamedSlots
{
    public static readonly string[] parts = ["cape", "cape_walk"];

    public Sprite? cape, cape_walk;
}

/// <summary>The sprites of an armour, each by the name of its part.</summary>
[ForArchives]
public sealed class Armor : Component
{
    public static readonly string[] parts =
    [
        "chest", "chestskin", "frontshoulder", "frontshoulderskin", "fronthand", "fronthandskin", "frontthigh", "frontthighskin",
        "frontshin", "frontshinskin", "frontfoot", "frontfootskin", "idlefoot", "idlefootskin", "backshoulder", "backhand", "backthigh",
        "backshin", "backfoot", "hip", "robe", "backrobe",
    ];

    public string bundleName = "", prefabPath = "";
    public Sprite? Chest, ChestSkin, FrontShoulder, FrontShoulderSkin, FrontHand, FrontHandSkin, FrontThigh, FrontThighSkin, FrontShin,
        FrontShinSkin, FrontFoot, FrontFootSkin, IdleFoot, IdleFootSkin, BackShoulder, BackHand, BackThigh, BackShin, BackFoot, Hip, Robe,
        BackRobe;

    public void SetSprite(Sprite sprite)
    {
        string name = sprite.Name.ToLowerInvariant();
        if (!parts.Contains(name)) return;
        typeof(Armor).GetField(name, BindingFlags.IgnoreCase | BindingFlags.Instance | BindingFlags.Public)!.SetValue(this, sprite);
    }
}
