namespace Everglow.PracticeServer;

/// <summary>The items that represent the classes.</summary>
enum ClassItem { Hearthguard = 1041, Lampwright, Farlight, Warmhand }

/// <summary>All of "classes.json".</summary>
sealed record ClassesFile(string about, Dictionary<string, string> defaultclasses, Beginning start, HeroLevel[] levels,
    HeroClass[] classes) : Entry;

/// <summary>What a new hero has. Each newcomer gets the next of the looks, so that friends who arrive together can be told apart.</summary>
sealed record Beginning(string map, string Frame, string Pad, int Level, int Gold, int Coins, int Dust, int UpgradeDays, int BagSlots,
    int BankSlots, int HouseSlots, int[] classItems, Dictionary<int, int> items, int[] equipped, int quickslot, Look[] looks);
sealed record Look(int HairID, int SkinColor, int EyeColor, int HairColor, int BaseColor, int TrimColor, int AccessoryColor) : Entry;
sealed record HeroLevel(int Level, int HP, int damage, int ExpToLevel);

/// <param name="skills">The skill in each slot.</param>
sealed record HeroClass(int classID, int item, int weapon, string Name, Stat main, string overview, Resource resource,
    Dictionary<int, int> skills, Passive[] passives, string[] particleList);
sealed record Resource(int MaxRP, int RP, float perSecond, int ResourceColor, int Threshold, int ThresholdColor);

/// <summary>What a class gives to those of a rank.</summary>
/// <param name="improves">How it changes one of their skills.</param>
sealed record Passive(int id, string nam, string desc, string icon, int rank, Gift? gives, Improvement? improves);

/// <summary>How much more the hero has of something, as a share of it; luck is added.</summary>
sealed record Gift(float health = 0, float energy = 0, float pace = 0, float luck = 0, float healing = 0);

/// <param name="node">The name of the node or header that changes.</param>
/// <param name="by">Factors for its numbers.</param>
/// <param name="times">How often it happens.</param>
/// <param name="then">A node that follows it.</param>
sealed record Improvement(int skill, string node, Dictionary<string, float>? by, JObject? then, int times = 1);
