namespace Everglow.Entities;

/// <summary>The definition of an item.</summary>
public class Item : EquipItem
{
    public string? Name;
    public string? Description;
    public float DamageRange;
    public int DPS;
    public string? Filename;
    public string? Linkage;
    public string? Icon;
    public int Level;
    public int StackSize;
    /// <summary>In the premium currency when <see cref="Coins"/> is set, else in gold.</summary>
    public int Cost;
    public int Rarity;
    public Entity.Element Element;
    public int Faction;
    public int RequiredRep;
    public int requiredClass;
    public int requiredCP;
    public bool tempItem;
    public bool UpgradeOnly;
    public bool Coins;
    public bool Staff;
    public bool House;
    public int PatternID;
    public int ProcID;
    public int NpcID;
    public string? RequireText;
    public string? Meta;
    public string? MetaString;
    public bool HouseInventory;
    public List<int>? ReqQuests;
    public string? strReqQuests;
    public int MobileCompatibility;
    public Dictionary<string, float>? boostValues;
    public int Quantity;
    public Pattern? ItemPattern;

    public static Color GetItemRarityColor(Item item) => Util.JustGetTheRarityColor(item.Rarity);
}
