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
        ParticlesManager.Instance?.QueueClassParticle(node.Read("VFX", ""), (caster as Player)?.classBundle);
        PlayerHotTile.Begin(caster, node);
    }
}

/// <summary>A monster's projectile; the server decides which targets it hits.</summary>
static class NodeMonsterProjectile
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame() || caster.eGO.OrNull() is not { } own || node["Projectiles"] is not JArray all) return;
        var (speed, far, width, height) = (node.Need<float>("Speed"), node.Need<float>("MaxDistance"), node.Need<float>("Width"), node.Need<float>("Height"));
        if (speed <= 0 || far <= 0) return;
        NodePlayerAnimation.FaceStage(caster, node);
        foreach (var it in all.OfType<JObject>())
        {
            var (id, from, way) = (it.Need<int>("id"), new Vector2(it.Need<float>("x"), it.Need<float>("y")), new Vector2(it.Need<float>("dx"), it.Need<float>("dy")));
            if (Build(caster, node.Read("Graphic", ""), way, width, height, far / speed + 1) is not { } root) continue;
            root.Transform.Position = new(from, own.Transform.Position.Z);
            MonsterBolt.Begin(root, caster, id, way, speed, far);
        }
    }

    static SceneObject? Build(Entity caster, string graphic, Vector2 way, float width, float height, float life)
    {
        float angle = MathF.Atan2(way.Y, way.X) / Num.Radians;
        if (graphic == "" || NodeParticle.SpawnMonsterParticleAt(caster, graphic, default, life) is not { } effect)
        {
            var tile = PlaceholderTile.Spawn("RectTile", width, height, false, 0.01f)?.Object;
            if (tile != null) tile.Transform.Angles = new(0, 0, angle);
            return tile;
        }
        var root = new SceneObject("MonsterProjectile", Game.getEntityContainer().Transform);
        // It starts at chest height, and is mirrored so that it is never upside down.
        effect.Transform.SetParent(root.Transform, false);
        effect.Transform.Position = new(0, Height, 0);
        bool isLeft = way.X < 0;
        effect.Transform.Angles = new(0, 0, isLeft ? angle + 180 : angle);
        effect.Transform.Scale = effect.Transform.Scale with { X = isLeft ? -MathF.Abs(effect.Transform.Scale.X) : MathF.Abs(effect.Transform.Scale.X) };
        var systems = new List<ParticleSystem>();
        effect.GetAllBelow(systems, true);
        foreach (var system in systems) system.Alignment = ParticleAlignment.Local;
        return root;
    }

    const float Height = 2.4f;

    public static void End(Entity caster, int instanceID, JObject node) => MonsterBolt.End(node.Need<int>("Id"));
}

/// <summary>Shows the target of a monster's coming attack.</summary>
static class NodeAimTelegraph
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        float duration = node.Read("Duration", 0f) / 1000, length = node.Read("Length", 0f), width = node.Read("Width", 0f);
        if (!caster.inSameFrame() || !caster.eGO.IsAlive() || duration <= 0 || node["Targets"] is not JArray) return;
        NodePlayerAnimation.PlayStage(caster, node.Read("CastAnimation", ""));
        NodePlayerAnimation.FaceStage(caster, node);
        if (node.Read("FinishAnimation", "") is not "" and var finish)
        {
            var end = new SceneObject("AimFinish", Game.getEntityContainer().Transform).Add<AimFinish>();
            (end.caster, end.anim, end.duration) = (caster, finish, duration);
        }
        foreach (var target in node.Who("Targets"))
        {
            if (!target.eGO.IsAlive() || PlaceholderTile.Spawn("RectTile", MathF.Max(length, 0.1f), width, true, duration) is not { } tile) continue;
            var bar = tile.Object.Add<AimBar>();
            (bar.caster, bar.target, bar.tile, bar.length, bar.width, bar.duration, bar.lockOn) = (caster, target, tile, length, width, duration, Math.Clamp(node.Read("LockOn", 1f), 0, 1));
            bar.Aim();
        }
    }
}

/// <summary>Marks places on the ground, and lets them burst later.</summary>
static class NodeGroundBurst
{
    const float Late = 3;

    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame() || caster.eGO.OrNull() is not { } own || node["Spots"] is not JArray spots) return;
        NodePlayerAnimation.FaceStage(caster, node);
        NodePlayerAnimation.PlayStage(caster, node.Read("CastAnimation", ""));
        float delay = node.Need<float>("Delay") / 1000;
        var size = new Vector2(node.Need<float>("ScaleX"), node.Need<float>("ScaleY")) * MathF.Abs(own.Transform.Scale.X);
        var burst = new SceneObject("GroundBurst", Game.getEntityContainer().Transform).Add<GroundBurst>();
        (burst.caster, burst.id, burst.vfx, burst.finishAnimation) = (caster, node.Need<int>("Id"), node.Read("VFX", ""), node.Read("FinishAnimation", ""));
        TimedKill.Ensure(burst.Object, delay + Late);
        for (int i = 0; i + 1 < spots.Count; i += 2) burst.Put(new(spots[i].Value<float>(), spots[i + 1].Value<float>(), own.Transform.Position.Z), size, delay);
    }

    public static void End(Entity caster, int instanceID, JObject node) => GroundBurst.End(node.Need<int>("Id"));
}

/// <summary>Gives an entity the shape of a monster, or its own back.</summary>
static class NodeMonTransform
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (node.Read("detransform", false))
        {
            if (caster.isMonTransformed) caster.Figure.Shape.SetMonTransformExitFX((string?)node["SFX"], (string?)node["VFX"]);
            caster.Figure.Shape.RemoveMonTransform(true);
            return;
        }
        if (!caster.inSameFrame() || node["Bundle"] is not JObject record || (string?)node["Linkage"] is not { Length: > 0 } linkage) return;
        var button = node["NPCButton"] as JObject;
        var shape = new MonsterShape(record.ToObject<AssetBundleData>(Wire.Serializer)!, linkage, (string?)button?["Icon"], button?.Read("ApopID", 0) ?? 0);
        caster.Figure.Shape.ApplyMonTransform(shape, node.Read("Scale", 1f), (string?)node["SFX"], (string?)node["VFX"], (string?)node["DetransformSFX"], (string?)node["DetransformVFX"]);
    }
}
