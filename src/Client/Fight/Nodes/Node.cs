using System.Numerics;
using Everglow.Entities;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Performs one node of a skill. All nodes of one use share the instance number.</summary>
public delegate void NodeStep(Entity caster, int instanceID, JObject node);

/// <summary>Answers a question of the server about what only this client knows; returns the end of the answer.</summary>
public delegate List<string> NodeQuestion(Entity caster, JObject request);

/// <summary>The same for a monster; returns the whole answer.</summary>
public delegate List<string> MonsterQuestion(string caster, JObject request, long requestTS);

/// <summary>All nodes that a skill may consist of, by the names that the server uses.</summary>
public static class Node
{
    public static readonly Dictionary<string, NodeStep> Execute = new()
    {
        ["Cooldown"] = NodeCooldown.Execute,
        ["Charges"] = NodeCharges.Execute,
        ["Damage"] = NodeDamage.Execute,
        // Only its question does something.
        ["Hitbox"] = static (_, _, _) => { },
        ["PlayerAnimation"] = NodePlayerAnimation.Execute,
        ["Range"] = NodeRange.Execute,
        ["RangeMulti"] = NodeRangeMulti.Execute,
        ["SpellAnimation"] = NodeSpellAnimation.Execute,
        ["UpdateAnimation"] = NodeUpdateAnimation.Execute,
        ["SwapSkill"] = NodeSwapSkill.Execute,
        ["Restrict"] = NodeRestrict.Execute,
        ["RestrictRelease"] = NodeRestrictRelease.Execute,
        // The server handles these two by itself.
        ["VOID-SetupBlob"] = static (_, _, _) => { },
        ["VOID-SetupConduit"] = static (_, _, _) => { },
        ["StopChannel"] = NodeStopChannel.Execute,
        ["Channel"] = NodeChannel.Execute,
        ["Resource"] = NodeResource.Execute,
        ["Dash"] = NodeDash.Execute,
        ["MoveTargets"] = NodeMoveTargets.Execute,
        ["DashToTarget"] = NodeDashToTarget.Execute,
        ["GlobalCooldown"] = NodeGlobalCooldown.Execute,
        ["MaxSkillHold"] = NodeMaxSkillHold.Execute,
        ["Particle"] = NodeParticle.Execute,
        ["Interruptable"] = NodeInterruptable.Execute,
        ["Hit"] = NodeHit.Execute,
        ["UpdateIcon"] = NodeUpdateIcon.Execute,
        ["IndexReset"] = NodeIndexReset.Execute,
        ["AnimationHitbox"] = NodeAnimationHitbox.Execute,
        ["DispenseDamage"] = NodeDispenseDamage.Execute,
        ["SoundFX"] = NodeSoundFX.Execute,
        ["AuraVFX"] = NodeAuraVFX.Execute,
        ["AuraOpacity"] = NodeAuraOpacity.Execute,
        ["Aura"] = NodeAura.Execute,
        ["ImpactSoundFX"] = NodeImpactSoundFX.Execute,
        ["ImpactAura"] = NodeImpactAura.Execute,
        ["InstantDamage"] = NodeInstantDamage.Execute,
        ["DisableSkill"] = NodeDisableSkill.Execute,
        ["SkillGlow"] = NodeSkillGlow.Execute,
        ["SetSkillIndex"] = NodeSetSkillIndex.Execute,
        ["AnimationCancel"] = NodeAnimationCancel.Execute,
        ["HitStream"] = NodeHitStream.Execute,
        ["PlayerHitStream"] = NodePlayerHitStream.Execute,
        ["CrowdSay"] = NodeCrowdSay.Execute,
        ["CrowdEmote"] = NodeCrowdEmote.Execute,
        ["Message"] = NodeMessage.Execute,
        ["SpawnPickup"] = NodeSpawnPickup.Execute,
        ["MonTransform"] = NodeMonTransform.Execute,
        ["MonsterTeleport"] = NodeMonsterMove.TeleportApply,
        ["MonsterRetreat"] = NodeMonsterMove.WalkApply,
        ["MonsterLeap"] = NodeMonsterMove.WalkApply,
        ["MonsterProjectile"] = NodeMonsterProjectile.Execute,
        ["ProjectileEnd"] = NodeMonsterProjectile.End,
        ["AimTelegraph"] = NodeAimTelegraph.Execute,
        ["GroundBurst"] = NodeGroundBurst.Execute,
        ["GroundBurstEnd"] = NodeGroundBurst.End,
    };

    public static readonly Dictionary<string, NodeQuestion> Input = new()
    {
        ["Cast"] = NodeCast.Input,
        ["Range"] = NodeRange.Input,
        ["RangeMulti"] = NodeRangeMulti.Input,
        ["Hitbox"] = NodeHitbox.Input,
        ["Dash"] = NodeDash.Input,
        ["DashToTarget"] = NodeDashToTarget.Input,
        ["AnimationHitbox"] = NodeAnimationHitbox.Input,
        ["ConditionalRange"] = NodeConditionalRange.Input,
    };

    public static readonly Dictionary<string, MonsterQuestion> MonsterInput = new()
    {
        ["Range"] = NodeRange.MonsterInput,
        ["HitTiles"] = TileNodes.Begin<SingleTile>,
        ["TileWave"] = TileNodes.Begin<WaveTile>,
        ["TileCluster"] = TileNodes.Begin<ClusterTile>,
        ["TileTrack"] = TileNodes.Begin<TrackTile>,
        ["TileSafe"] = TileNodes.Begin<SafeTile>,
        ["TileMove"] = TileNodes.Begin<MoveTile>,
        ["MonsterTeleport"] = NodeMonsterMove.ReportPositions,
        ["MonsterRetreat"] = NodeMonsterMove.ReportPositions,
        ["MonsterLeap"] = NodeMonsterMove.ReportPositions,
    };
}

/// <summary>Reads the values of a node.</summary>
public static class NodeKeys
{
    /// <summary>The answer to a question that makes no sense any more: it cancels the skill.</summary>
    public static readonly List<string> Cancelled = [];
    /// <summary>Dashes and animations send their one answer themselves, when they get there.</summary>
    public static readonly List<string> Later = [];

    public static List<string> Texts(this JObject node, string key) => [.. node.NeedList(key).Select(static word => (string?)word ?? "")];

    public static JArray NeedList(this JObject node, string key) =>
        node[key] as JArray ?? throw new FormatException($"\"{key}\" is no list");

    /// <summary>The entities of a list that exist here; the caster when there is no list.</summary>
    public static List<Entity> Who(this JObject node, string key, Entity? otherwise = null)
    {
        if (node[key] is not JArray list) return otherwise == null ? [] : [otherwise];
        var found = new List<Entity>();
        foreach (var word in list)
            if (Find((string?)word) is { } it) found.Add(it);
        return found;
    }

    public static Entity? Find(string? target) => Entity.Nearby(target);

    /// <summary>A position in the format of the server.</summary>
    public static string[] Coordinates(Vector2 position) => [position.X.ToString("R"), position.Y.ToString("R")];
}
