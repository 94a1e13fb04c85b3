/*
 * Holds the tables against which content can be compared: names that the client supports, the keys
 * or numbers that belong to them, and limits for texts. Most tables are written as compact text
 * that Read turns into a dictionary when the class is first used; Requirements, SceneCommands and
 * Lengths then convert the words after each name into pairs or numbers. With a single number,
 * SceneCommands takes it as both most and least: "Box 19" gives (19, 19), while "Object 13 10"
 * gives (13, 10).
 */
namespace Everglow.PracticeServer;

/// <summary>What the client supports: steps of attacks with their required keys, requirements, commands.</summary>
static class Known
{
    /// <summary>
    /// The first word of an entry is the step, the others its required keys. "Cooldown Slot CD"
    /// becomes "Cooldown" with ["Slot", "CD"], and "Damage" gets an empty array, which means
    /// supported without required keys and differs from a missing entry.
    /// </summary>
    public static readonly Dictionary<string, string[]> Steps = Read("""
        Cooldown Slot CD; Charges Slot; Damage; PlayerAnimation Animation; Range; RangeMulti;
        SpellAnimation FX SpellGraphic; UpdateAnimation Tag Value; SwapSkill Slot Skill; Restrict Movement Skills Animation;
        RestrictRelease; StopChannel; Channel; Resource Amount; Dash; MoveTargets Targets OffsetX Duration; DashToTarget Duration Target;
        GlobalCooldown CD; MaxSkillHold Slot Time; Particle Targets X Y; Interruptable Animation Time; Hit Animation Time;
        UpdateIcon Slot Icons; IndexReset Slot Time; AnimationHitbox Animation; DispenseDamage; SoundFX Sound Animation Time; CrowdSay;
        CrowdEmote; AuraVFX AuraName VFX; AuraOpacity AuraName Opacity; Aura AuraName Targets Hide; ImpactSoundFX Sound Animation;
        ImpactAura SpellImpact AuraName; InstantDamage;
        HitStream Time Duration PosX PosY Speed ScaleX ScaleY; PlayerHitStream; Message Title Text; DisableSkill Slot Disabled;
        SpawnPickup PickupId X Y; SkillGlow Slot; MonTransform; SetSkillIndex Slot; AnimationCancel; MonsterTeleport destX destY;
        MonsterRetreat destX destY; MonsterLeap destX destY; MonsterProjectile Speed MaxDistance Width Height; ProjectileEnd Id;
        AimTelegraph Targets; GroundBurst Id Delay ScaleX ScaleY; GroundBurstEnd Id
        """);

    /// <summary>
    /// Lookups are case-sensitive, so "slot" here and "Slot" in Steps are different keys. The names
    /// in AnsweredLater must match names of this table.
    /// </summary>
    public static readonly Dictionary<string, string[]> Questions = Read("""
        Cast slot Time; Range mode hrange vrange slot; RangeMulti max hrange vrange target; Hitbox; Dash slot OffsetX;
        DashToTarget Duration Target; AnimationHitbox X Y Width Height Animation Time slot; ConditionalRange hrange vrange type
        """);

    /// <summary>The client answers these later, so the question must not demand an answer at once.</summary>
    public static readonly HashSet<string> AnsweredLater = ["Cast", "Dash", "DashToTarget", "AnimationHitbox"];

    /// <summary>
    /// Kept apart from Questions because names overlap: "Range" needs four keys there and none
    /// here, and one dictionary cannot hold both.
    /// </summary>
    public static readonly Dictionary<string, string[]> MonsterQuestions = Read("""
        Range; HitTiles Shape Speed ScaleX ScaleY; TileWave Speed; TileCluster Speed ScaleX ScaleY;
        TileTrack Shape Track Speed ScaleX ScaleY; TileSafe Speed ScaleX ScaleY; TileMove Speed; MonsterTeleport; MonsterRetreat;
        MonsterLeap
        """);

    /// <summary>The supported requirements, with the field that refers to something and the type that it refers to.</summary>
    public static readonly Dictionary<string, (string Key, string Names)> Requirements = Read("""
        AccessLevel; Achievement; NotAch; Random; RequirementHair; Gold; GMReq; RequirementGender; Level; Member; CurrentCell;
        HasItem ItemID items; Item ID items; Equipped ItemID items; NotEquipped ItemID items; ClRank ID classes; QIP ID quests;
        QNA ID quests; Quest ID quests; QNC ID quests; QuestOrObjective ID quests; QOC QOID objectives; QNO QOID objectives;
        curQuest ID quests; CurrentMap ID maps; MonTransform ID monsters
        """).ToDictionary(r => r.Key, r => r.Value is [var key, var names] ? (key, names) : ("", ""));

    /// <summary>Dialog buttons without a visible effect; for staff only.</summary>
    public static readonly HashSet<ButtonAction> SilentButtons =
    [
        ButtonAction.Next, ButtonAction.Prev, ButtonAction.Goto, ButtonAction.ShowFrontMovie, ButtonAction.Nothing, ButtonAction.MoveTo,
        ButtonAction.MapScreen, ButtonAction.OpenApop, ButtonAction.Qreset
    ];

    /// <summary>Who plays the hero in the editor of cutscenes.</summary>
    public const int HeroOfFilms = 361;

    /// <summary>Commands of cutscenes, with the number of their arguments: the most, and the least if that is another one.</summary>
    public static readonly Dictionary<string, (int Most, int Least)> SceneCommands = Read("""
        SpawnBox 1; Box 19; Load 3; Object 13 10; Actor 4 2; Camera 7 5; Timer 1; Music 3; Sound 4; Label 1; Redirect 1; Buttons 17 10;
        EngineSFX 3; FadeToBlack 0; FadeFromBlack 0; CutToBlack 0; CutFromBlack 0; CompleteFlag 0; Invisibox 0; OverrideMapMusic 0
        """).ToDictionary(c => c.Key, c => (int.Parse(c.Value[0]), int.Parse(c.Value[^1])));

    /// <summary>Maximum lengths of texts.</summary>
    public static readonly Dictionary<string, int> Lengths = Read("""
        Name 30; strMonName 20; strSubtitle 26; nam 24; label 38; lockedLabel 38; lockedMsg 90; Description 96; desc 110; overview 200;
        Desc 230; EndText 130; RequireText 90; description 90; text 150; subtitle 50
        """).ToDictionary(l => l.Key, l => int.Parse(l.Value[0]));

    /// <summary>
    /// Splits at semicolons, then at any white space, so line breaks in the tables do not matter.
    /// The last entry must not end with a semicolon: the empty rest would have no first word, and
    /// e[0] would throw. A name that occurs twice throws as well, and either exception makes the
    /// whole class unusable.
    /// </summary>
    static Dictionary<string, string[]> Read(string text) => text.Split(';')
        .Select(e => e.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)).ToDictionary(e => e[0], e => e[1..]);
}
