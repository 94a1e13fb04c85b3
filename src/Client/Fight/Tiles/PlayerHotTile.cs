using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>The ground zone of a player's skill: tests at intervals which targets it touches, and shows effects in it.</summary>
public sealed class PlayerHotTile : Component
{
    const int DropTries = 8, CutPixels = 48;
    const float EdgePad = 0.1f, LongestDrop = 10;
    static readonly Hit[] wall = new Hit[1];
    static readonly Color Zone = new(1, 0.55f, 0.2f, 0.16f);

    Entity caster = null!;
    Vector2 center, size;
    float duration, interval, stagger;
    string key = "", vfx = "";
    int count;
    Texture? cut;

    public static void Begin(Entity caster, JObject node)
    {
        string origin = node.Read("OriginTarget", "");
        if ((origin == "" ? caster : NodeKeys.Find(origin)) is not { } from || from.eGO.OrNull() is not { } own) return;
        string key = "PlayerHitStream:" + node.Read("Slot", -1).ToString(), name = key + caster.TargetString;
        // Replaces an older zone of the same skill.
        Game.getEntityContainer().Find(name)?.DestroyNow();
        var zone = new SceneObject(name, Game.getEntityContainer().Transform).Add<PlayerHotTile>();
        float side = own.Transform.Scale.X < 0 ? -1 : 1;
        zone.center = new(own.Transform.WorldPosition.X + side * from.ScaleToEntity(node.Read("X", 0f), true), own.Transform.WorldPosition.Y + from.ScaleToEntity(node.Read("Y", 0f), false));
        zone.size = new(Num.Round(from.ScaleToEntity(node.Read("Width", 1f), true)), Num.Round(from.ScaleToEntity(node.Read("Height", 1f), false)));
        zone.caster = caster;
        (zone.duration, zone.interval, zone.stagger) = (node.Read("Duration", 0) / 1000f, MathF.Max(node.Read("Interval", 1000) / 1000f, 0.05f), node.Read("Stagger", -1) / 1000f);
        (zone.key, zone.vfx, zone.count) = (key, node.Read("VFX", ""), Math.Clamp(node.Read("Count", 1), 1, 10));
        zone.Go(node.Read("Loop", false), node.Read("ShowZone", false));
    }

    protected override void OnEnabled() => Hear(Area.changingMaps, Object.DestroyNow);

    void Go(bool loops, bool showZone)
    {
        if (showZone && caster.isMainPlayer) ShowZoneBox();
        if (vfx != "") Run(Strew(loops));
        if (caster.isMainPlayer) Run(TickLoop());
        TimedKill.Ensure(Object, duration + (vfx == "" ? 0 : MathF.Min(interval, LongestDrop)));
    }

    Vector2 CastSize => size + 2 * new Vector2(caster.ScaleToEntity(EdgePad, true), caster.ScaleToEntity(EdgePad, false));

    void ShowZoneBox()
    {
        var box = new SceneObject("HitStreamZone", Transform);
        box.Transform.WorldPosition = new(center, 0);
        var above = Transform.WorldScale;
        var picture = box.Add<SpriteRenderer>();
        picture.Sprite = Colliders.Box(center, CastSize, 0, wall, new(Layers.Mask("Blocker"))) > 0 ? CutZone() : Library.Load<Sprite>("Effects/bar-area");
        (picture.Color, picture.Order) = (Zone, -7);
        if (picture.Sprite is { } sprite) box.Transform.Scale = new(CastSize.X / sprite.Size.X / above.X, CastSize.Y / sprite.Size.Y / above.Y, 1);
        TimedKill.Ensure(box, duration);
    }

    /// <summary>The zone without the parts behind walls.</summary>
    Sprite CutZone()
    {
        float cell = MathF.Max(CastSize.X, CastSize.Y) / CutPixels;
        int width = Math.Max(1, (int)MathF.Ceiling(CastSize.X / cell)), height = Math.Max(1, (int)MathF.Ceiling(CastSize.Y / cell));
        var pixels = new byte[width * height * 4];
        for (int i = 0; i < width * height; i++)
            if (!Blockers.Cover(center + CastSize * new Vector2((i % width + 0.5f) / width - 0.5f, (i / width + 0.5f) / height - 0.5f))) pixels.AsSpan(i * 4, 4).Fill(255);
        cut = new(width, height);
        cut.Write(new(0, 0, width, height), pixels);
        return new(cut, new(0, 0, width, height), new(0.5f), 1);
    }

    protected override void OnDestroyed() => cut?.Destroy();

    IEnumerator<Wait> TickLoop()
    {
        for (float end = Clock.Now + duration; Clock.Now < end;)
        {
            var touched = new List<string>();
            if (caster.eGO.IsAlive()) NodeHitbox.Collect(touched, center, CastSize, caster);
            if (touched.Count > 0) Tellum.Instance?.sendRequest(new RequestPlayerHit(key, touched));
            yield return Wait.Seconds(interval);
        }
    }

    /// <summary>Shows effects at random places in the zone: once, or again in every interval.</summary>
    IEnumerator<Wait> Strew(bool loops)
    {
        float end = Clock.Now + duration, window = loops ? stagger >= 0 && stagger < interval ? stagger : interval : MathF.Min(stagger >= 0 ? stagger : interval, duration);
        do
        {
            float began = Clock.Now;
            for (int i = 0; i < count; i++)
            {
                float due = began + (count < 2 ? 0 : (Random.Shared.NextSingle() + i) * window / count);
                if (due > Clock.Now) yield return Wait.Seconds(due - Clock.Now);
                Drop(loops ? interval : end - Clock.Now);
            }
            if (loops) yield return Wait.Seconds(MathF.Max(began + interval - Clock.Now, 0));
        }
        while (loops && Clock.Now < end);
    }

    void Drop(float life)
    {
        for (int i = 0; i < DropTries; i++)
        {
            var at = center;
            if (count > 1 || i > 0) at += new Vector2(Random.Shared.NextSingle() - 0.5f, Random.Shared.NextSingle() - 0.5f) * size;
            if (Blockers.Cover(at)) continue;
            NodeParticle.SpawnMonsterParticleAt(caster, vfx, new(Game.getEntityContainer().Transform.ToLocal(at), 0), MathF.Min(MathF.Max(life, 0.8f), LongestDrop));
            return;
        }
    }
}
