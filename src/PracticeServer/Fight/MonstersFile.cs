namespace Everglow.PracticeServer;

enum Reaction { Neutral, Hostile, Friendly, PvpA, PvpB, NonInteractive }

/// <summary>What a step of a monster's attack waits for: time, its projectile, or reports of clients about areas on the ground.</summary>
enum StepWait { afterMs, hit, touched, inside, outside }

/// <summary>The targets of a hit: the prey, those that clients reported, or everyone at the place where a monster aims.</summary>
enum HitTarget { target, touched, reporter, bar, spots }

/// <summary>All of "monsters.json".</summary>
sealed record MonstersFile(string about, Monster[] monsters, Being[] people, Being[] things, Spawn[] spawns) : Entry;

/// <summary>A kind that fights; 'record' is sent to clients.</summary>
sealed record Monster(Being record, Painting art, Wander wander, int exp, int[] gold, int classPoints, int respawnMs,
    MonsterAttack[] attacks, Drop[] drops, bool? boss);

sealed record Being(int MonID, string strMonName, string strSubtitle, string strLinkage, int? Bundle, int Level, int intHPMax, int wDPS,
    int? intRPMax, int? intRP, int? intRPColor, int intState, int bRed, string sRace, string strElement, string strBehave, float Scale,
    Reaction reactionType, int apopID, int SpawnCount, bool? NoTurn, bool? NoMove, bool? DisableHitFlash, string? Gender, int? HairID,
    string? HairName, int? HairBundle, int? SkinColor, int? HairColor, int? EyeColor, int? BaseColor, int? TrimColor, int? AccessoryColor,
    Dictionary<EquipSpot, int>? equippedItems, Drop[]? drops, HealNear? healNear) : Entry;

sealed record Painting(string rig, Dictionary<string, string>? colours);
sealed record Wander(float radius, int[] pauseMs, float speed);
sealed record MonsterAttack(string nam, int everyMs, float hrange, float vrange, MonsterStep[] steps);
sealed record MonsterStep(Attack? Attack, Hit? hit, Projectiles? projectiles, StepWait? when, JObject? MonReq, int? afterMs, int? spots);
sealed record Hit(float? power, HitTarget who, int? everyMs);
sealed record Projectiles(int count, int spread);
sealed record Drop(int? ID, float rate, int? qty, int? PatternID);
sealed record HealNear(float radius, float perSecond);

/// <summary>Where a creature spawns, and how it differs from others of its kind.</summary>
sealed record Spawn(string map, string strFrame, int MonMapID, int MonID, float x, float y, int direction = 0,
    Requirement[]? NPCRequirementData = null, int? Level = null, Reaction? reactionType = null, string? note = null, int? intHPMax = null,
    string? strMonName = null, string? strSubtitle = null, int? apopID = null, float? Scale = null, int? bRed = null);

/// <summary>A kind of monster, NPC or object.</summary>
sealed record Kind(Being Being, Monster? Monster = null)
{
    public int ID => Being.MonID;
    public string Name => Being.strMonName;
    public bool Fights => Monster != null;
    public MonsterAttack[] Attacks => Monster?.attacks ?? [];
    public Drop[] Drops => Monster?.drops ?? Being.drops ?? [];
}
