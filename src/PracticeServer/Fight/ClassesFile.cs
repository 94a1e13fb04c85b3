namespace Everglow.PracticeServer;

/// <summary>The items that represent the classes.</summary>
enum ClassItem { Hearthguard = 1041, Lampwright, Farlight, Warmhand }

/// <summary>How a skill's key is used.</summary>
enum SkillAction { Regular, Auto, Flex, Hold, Channel, Parallel, Repeat }

/// <summary>The targets of a hit: the selected target, those that the client reported, the caster, or everyone at the place where a monster aims.</summary>
enum HitTarget { target, answered, box, stream, zone, self, friend, touched, reporter, bar, spots }

enum StepStatus { Fail, Success, Pending, Header, Branch }

/// <summary>All of "classes.json".</summary>
sealed record ClassesFile(string about, Dictionary<string, string> defaultclasses, Beginning start, HeroLevel[] levels,
    HeroClass[] classes) : Entry;

/// <summary>What a new hero has.</summary>
sealed record Beginning(string map, string Frame, string Pad, int Level, int Gold, int Coins, int Dust, int UpgradeDays, int BagSlots,
    int BankSlots, int HouseSlots, int[] classItems, Dictionary<int, int> items, int[] equipped, int quickslot);
sealed record HeroLevel(int Level, int HP, int damage, int ExpToLevel);

sealed record HeroClass(int classID, int item, int weapon, string Name, Stat main, string overview, Resource resource,
    Dictionary<int, SkillRules> skills, Passive[] passives, string[] particleList, Skill[]? spare);
sealed record Resource(int MaxRP, int RP, float perSecond, int ResourceColor, int Threshold, int ThresholdColor);
sealed record Passive(int id, string nam, string desc, string icon, int rank) : Entry;

/// <summary>A skill: the record for the client, and the steps that the server plays for each event.</summary>
sealed record SkillRules(Skill skill, SkillStep[] press, SkillStep[]? release, SkillStep[]? tick, SkillStep[]? again,
    SkillStep[]? end) : Entry
{
    public SkillStep[]?[] Phases => [press, release, again, tick, end];
}

sealed record Skill(int id, SkillAction act, string nam, string icon, string desc, float autoHRange, float autoVRange, bool autoHoldAtRange,
    int regMana, int charges, int cd, bool cdFlat) : Entry;

/// <summary>A question to the player's client, or an attack that all clients show, together with its hit.</summary>
sealed record SkillStep(Question? igai, Attack? Attack, Hit? hit, int? afterMs);
sealed record Question(JObject Response, int ReturnType, bool HoldMove)
{
    public string Name => (string)Response["Name"]!;
}

/// <summary>What clients show; the nodes are sent as they are in the file.</summary>
sealed record Attack(StepStatus StatusCode, bool Wait, JObject[] Nodes);

sealed record Hit(float? power, HitTarget who, AuraRules? aura, float? powerFar, float? heal, Pickup? pickup, bool? forget,
    float? powerHeld, int? everyMs, int? times);
/// <param name="hurtPerSecond">In hits of the caster.</param>
sealed record AuraRules(string nam, int? status, int totalMs, string icon, float? healPerSecond, float? hurtPerSecond, float? speed)
{
    public bool Stuns => status == 1;
}

sealed record Pickup(float heal, string[] Auras);
