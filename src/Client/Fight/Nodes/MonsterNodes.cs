/*
 * Turns node data into ground tiles, projectiles, aim bars, burst marks and changed shapes. The
 * table in Node calls the Execute methods by name with the caster and the node's JSON, and apart
 * from the way back out of a monster's shape they do nothing unless the caster is in the same
 * frame. What lasts longer than the call is handed to components such as MonsterBolt, AimBar and
 * GroundBurst, which get their data here right after they are made. Projectiles and ground bursts
 * are registered under a number from the node, and a later end node passes that number to End.
 */
using System.Numerics;
using Everglow.Assets;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Ground that keeps doing damage after a monster has hit it.</summary>
static class NodeHitStream
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame()) return;
        NodePlayerAnimation.PlayStage(caster, node.Read("CastAnimation", "Castcharge"));
        HotTile.Begin(caster, node);
    }
}

/// <summary>The same for a player's skill.</summary>
static class NodePlayerHitStream
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame()) return;
        // A caster that is no Player gives a null bundle here, and its tiles still begin.
        ParticlesManager.Instance?.QueueClassParticle(node.Read("VFX", ""), (caster as Player)?.classBundle);
        PlayerHotTile.Begin(caster, node);
    }
}

/// <summary>A monster's projectile; the server decides which targets it hits.</summary>
static class NodeMonsterProjectile
{
    const float ChestHeight = 2.4f;

    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame() || caster.eGO.OrNull() is not { } own || node["Projectiles"] is not JArray all) return;
        float speed = node.Need<float>("Speed"), distance = node.Need<float>("MaxDistance");
        var size = new Vector2(node.Need<float>("Width"), node.Need<float>("Height"));
        // The effect's lifetime below divides by the speed, and a projectile without reach has
        // nothing to show.
        if (speed <= 0 || distance <= 0) return;
        NodePlayerAnimation.FaceStage(caster, node);
        foreach (var projectile in all.OfType<JObject>())
        {
            int id = projectile.Need<int>("id");
            var start = new Vector2(projectile.Need<float>("x"), projectile.Need<float>("y"));
            var direction = new Vector2(projectile.Need<float>("dx"), projectile.Need<float>("dy"));
            // Atan2 gives radians and the division makes degrees of them, which the half turn of
            // 180 in MakeEffect relies on. Direction (0, 1) gives 90, and (-1, 0) gives 180.
            float angle = MathF.Atan2(direction.Y, direction.X) / Num.Radians;
            // The effect lives for the flight time and one second more: distance 12 at speed 6
            // gives 3 seconds. The tile is the fallback when there is no graphic or it can't be
            // spawned.
            var made = MakeEffect(caster, node.Read("Graphic", ""), angle, direction.X < 0, distance / speed + 1) ?? MakeTile(size, angle);
            if (made == null) continue;
            made.Transform.Position = new(start, own.Transform.Position.Z);
            MonsterBolt.Begin(made, caster, id, direction, speed, distance);
        }
    }

    /// <summary>
    /// Puts the effect under an empty root, so that the root can be moved along the ground while
    /// height, angle and mirroring stay on the child.
    /// </summary>
    static SceneObject? MakeEffect(Entity caster, string graphic, float angle, bool fliesLeft, float seconds)
    {
        if (graphic == "" || NodeParticle.SpawnMonsterParticleAt(caster, graphic, default, seconds) is not { } effect) return null;
        var root = new SceneObject("MonsterProjectile", Game.getEntityContainer().Transform);
        var place = effect.Transform;
        place.SetParent(root.Transform, false);
        place.Position = new(0, ChestHeight, 0);
        // Mirrored, so that it is never upside down.
        place.Angles = new(0, 0, fliesLeft ? angle + 180 : angle);
        // Flying up and left at 135 degrees gives a turn of 315, and the negative X scale then
        // points the picture up and left, still upright. Abs comes first, so that an effect that
        // is already mirrored ends with the same sign.
        place.Scale = place.Scale with { X = MathF.Abs(place.Scale.X) * (fliesLeft ? -1 : 1) };
        var systems = new List<ParticleSystem>();
        effect.GetAllBelow(systems, true);
        foreach (var system in systems) system.Alignment = ParticleAlignment.Local;
        return root;
    }

    /// <summary>What is shown of a projectile without an effect.</summary>
    static SceneObject? MakeTile(Vector2 size, float angle)
    {
        var tile = PlaceholderTile.Spawn("RectTile", size.X, size.Y, false, 0.01f)?.Object;
        if (tile != null) tile.Transform.Angles = new(0, 0, angle);
        return tile;
    }

    /// <summary>
    /// Ends one projectile. The key here is Id, while the entries of Projectiles spell it id.
    /// </summary>
    public static void End(Entity caster, int instanceID, JObject node) => MonsterBolt.End(node.Need<int>("Id"));
}

/// <summary>Shows the target of a monster's coming attack.</summary>
static class NodeAimTelegraph
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        // The duration comes in milliseconds: 1500 becomes 1.5. A missing one counts as 0 and ends
        // the node below.
        float duration = node.Read("Duration", 0f) / 1000, length = node.Read("Length", 0f), width = node.Read("Width", 0f);
        float lockOn = Math.Clamp(node.Read("LockOn", 1f), 0, 1);
        // Who would give an empty list without Targets, but checking here also keeps the cast
        // animation from playing for nothing.
        if (!caster.inSameFrame() || !caster.eGO.IsAlive() || duration <= 0 || node["Targets"] is not JArray) return;
        NodePlayerAnimation.PlayStage(caster, node.Read("CastAnimation", ""));
        NodePlayerAnimation.FaceStage(caster, node);
        // Made once for the node and before the loop, so the finish does not depend on how many
        // targets get a bar.
        if (node.Read("FinishAnimation", "") is not "" and var finish)
        {
            var end = new SceneObject("AimFinish", Game.getEntityContainer().Transform).Add<AimFinish>();
            end.caster = caster;
            end.anim = finish;
            end.duration = duration;
        }
        foreach (var target in node.Who("Targets"))
        {
            if (!target.eGO.IsAlive()) continue;
            // A length of 0 still gets a tile 0.1 long, while the bar receives the length as it
            // was read.
            if (PlaceholderTile.Spawn("RectTile", MathF.Max(length, 0.1f), width, true, duration) is not { } tile) continue;
            var bar = tile.Object.Add<AimBar>();
            bar.caster = caster;
            bar.target = target;
            bar.tile = tile;
            bar.length = length;
            bar.width = width;
            bar.duration = duration;
            // LockOn is a share of the duration: 0.8 of 1.5 seconds locks at 1.2, and the default
            // of 1 locks at the end.
            bar.lockAt = lockOn * duration;
            // Comes last, because before this the bar's fields are not all filled.
            bar.Aim();
        }
    }
}

/// <summary>Marks places on the ground, and lets them burst later.</summary>
static class NodeGroundBurst
{
    /// <summary>
    /// Seconds added to the delay for the object's time limit: a delay of 1.5 gives 4.5.
    /// </summary>
    const float Late = 3;

    /// <summary>
    /// All spots of a node share one GroundBurst and one Id, so a single end node concerns them
    /// all. Spots [3, 1, 5, 2] marks (3, 1) and (5, 2); a last number without a partner is ignored.
    /// </summary>
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame() || caster.eGO.OrNull() is not { } own || node["Spots"] is not JArray spots) return;
        NodePlayerAnimation.FaceStage(caster, node);
        NodePlayerAnimation.PlayStage(caster, node.Read("CastAnimation", ""));
        float delay = node.Need<float>("Delay") / 1000;
        // The marks grow with the caster. Its X scale is negative when it is mirrored, so without
        // Abs the size would be negative too.
        var size = new Vector2(node.Need<float>("ScaleX"), node.Need<float>("ScaleY")) * MathF.Abs(own.Transform.Scale.X);
        var burst = new SceneObject("GroundBurst", Game.getEntityContainer().Transform).Add<GroundBurst>();
        burst.caster = caster;
        burst.id = node.Need<int>("Id");
        burst.vfx = node.Read("VFX", "");
        burst.finishAnimation = node.Read("FinishAnimation", "");
        TimedKill.Ensure(burst.Object, delay + Late);
        // The list holds x and y of each spot.
        for (int i = 0; i + 1 < spots.Count; i += 2)
            burst.Put(new(spots[i].Value<float>(), spots[i + 1].Value<float>(), own.Transform.Position.Z), size, delay);
    }

    public static void End(Entity caster, int instanceID, JObject node) => GroundBurst.End(node.Need<int>("Id"));
}

/// <summary>Gives an entity the shape of a monster, or its own back.</summary>
static class NodeMonTransform
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        var body = caster.Figure.Shape;
        // The way back comes before the frame check, so an entity that has left the frame still
        // gets its own shape back.
        if (node.Read("detransform", false))
        {
            // The exit effects are set before the removal that they belong to, and an entity in
            // its own shape gets none.
            if (caster.isMonTransformed) body.SetMonTransformExitFX((string?)node["SFX"], (string?)node["VFX"]);
            body.RemoveMonTransform(true);
            return;
        }
        string linkage = node.Read("Linkage", "");
        if (!caster.inSameFrame() || node["Bundle"] is not JObject record || linkage == "") return;
        var button = node["NPCButton"] as JObject;
        var archive = record.ToObject<AssetBundleData>(Wire.Serializer)!;
        // The button is optional; without it the shape has no icon and an ApopID of 0.
        var shape = new MonsterShape(archive, linkage, (string?)button?["Icon"], button?.Read("ApopID", 0) ?? 0);
        body.ApplyMonTransform(shape, node.Read("Scale", 1f), (string?)node["SFX"], (string?)node["VFX"],
            (string?)node["DetransformSFX"], (string?)node["DetransformVFX"]);
    }
}
