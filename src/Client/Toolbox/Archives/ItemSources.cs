using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Toolbox;

/// <summary>Whether an armour has a face of its own.</summary>
[ForArchives]
public sealed class ArmorBundler : Component
{
    public bool AddDefaultFaceSlots = true;
    public ItemSlots? DefaultFaceSlots;
}

/// <summary>The sprites of a helmet.</summary>
[ForArchives]
public sealed class HelmItem : Component
{
    public Sprite? helm, fronthairskin, fronthair, backhair, backhairskin;
}

/// <summary>The objects of a head.</summary>
[ForArchives]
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
[ForArchives]
public sealed class ItemGO : Component;

/// <summary>Marks an object whose sprite is replaced.</summary>
[ForArchives]
public sealed class SpriteReplacer : Component;
