using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>The ground zone of a player's skill: tests at intervals which targets it touches, and shows effects in it.</summary>
public sealed class PlayerHotTile : Component
{
    const int DropTries = 8, ZoneRes = 64;
    const float EdgePad = 0.1f, MaxDropLife = 10;
    static readonly Hit[] wall = new Hit[1];
    static readonly Color Zone = new(1, 0.9f, 0.72f, 0.55f);

    Entity caster = null!;
    Vector2 center, size;
    float duration, interval, stagger;
    string pmahsKey = "", vfx = "";
    int count;
    Texture? powder;

    public static void Begin(Entity caster, JObject node)
    {
        string origin = node.Read("OriginTarget", "");
        if ((origin == "" ? caster : NodeKeys.Find(origin)) is not { } from || from.eGO.OrNull() is not { } own) return;
        string key = $"PlayerHitStream:{node.Read("Slot", -1)}", name = key + caster.TargetString;
        // Replaces an older zone of the same skill.
        Game.getEntityContainer().Find(name)?.DestroyNow();
        var zone = new SceneObject(name, Game.getEntityContainer().Transform).Add<PlayerHotTile>();
        float side = own.Transform.Scale.X < 0 ? -1 : 1;
        var offset = NodeHitbox.Scaled(from, node.Read("X", 0f), node.Read("Y", 0f));
        var size = NodeHitbox.Scaled(from, node.Read("Width", 1f), node.Read("Height", 1f));
        zone.center = own.Transform.WorldPosition.AsVector2() + offset with { X = side * offset.X };
        zone.size = new(Num.Round(size.X), Num.Round(size.Y));
        zone.caster = caster;
        zone.duration = node.Read("Duration", 0) / 1000f;
        zone.interval = MathF.Max(node.Read("Interval", 1000) / 1000f, 0.05f);
        zone.stagger = node.Read("Stagger", -1) / 1000f;
        zone.pmahsKey = key;
        zone.vfx = node.Read("VFX", "");
        zone.count = Math.Clamp(node.Read("Count", 1), 1, 10);
        zone.Go(node.Read("Loop", false), node.Read("ShowZone", false));
    }

    protected override void OnEnabled() => Hear(Area.changingMaps, Object.DestroyNow);

    void Go(bool loops, bool showZone)
    {
        if (showZone && caster.isMainPlayer) ShowZoneBox();
        if (vfx != "") Run(Strew(loops));
        if (caster.isMainPlayer) Run(TickLoop());
        TimedKill.Ensure(Object, duration + (vfx == "" ? 0 : MathF.Min(interval, MaxDropLife)));
    }

    Vector2 CastSize => size + 2 * NodeHitbox.Scaled(caster, EdgePad, EdgePad);

    void ShowZoneBox()
    {
        var box = new SceneObject("HitStreamZone", Transform);
        box.Transform.WorldPosition = new(center, 0);
        bool isCut = Colliders.Box(center, CastSize, 0, wall, new(Layers.Mask("Blocker"))) > 0;
        var picture = box.Add<SpriteRenderer>();
        picture.Sprite = CutZoneSprite(isCut);
        picture.Color = Zone;
        picture.Order = -7;
        box.Transform.Scale = new(CastSize / picture.Sprite.Size / Transform.WorldScale.AsVector2(), 1);
        TimedKill.Ensure(box, duration);
    }

    /// <summary>Powder on the ground of the zone, thin at its edge, and without the parts behind walls.</summary>
    Sprite CutZoneSprite(bool isCut)
    {
        float cell = MathF.Max(CastSize.X, CastSize.Y) / ZoneRes;
        int width = Math.Max(1, (int)MathF.Ceiling(CastSize.X / cell)), height = Math.Max(1, (int)MathF.Ceiling(CastSize.Y / cell));
        byte[] pixels = new byte[width * height * 4];
        for (int i = 0; i < width * height; i++)
        {
            var share = new Vector2((i % width + 0.5f) / width, (i / width + 0.5f) / height);
            if (isCut && Blockers.Cover(center + CastSize * (share - new Vector2(0.5f)))) continue;
            float inside = Num.Clamp01(3 - 6 * Vector2.Distance(share, new(0.5f)));
            pixels.AsSpan(i * 4, 4).Fill((byte)(255 * inside * (0.35f + 0.65f * Random.Shared.NextSingle())));
        }
        powder = new(width, height);
        powder.Write(new(0, 0, width, height), pixels);
        return new(powder, new(0, 0, width, height), new(0.5f), 1);
    }

    protected override void OnDestroyed() => powder?.Destroy();

    IEnumerator<Wait> TickLoop()
    {
        float end = Clock.Now + duration;
        while (Clock.Now < end)
        {
            var touched = new List<string>();
            if (caster.eGO.IsAlive()) NodeHitbox.Collect(touched, center, CastSize, caster);
            if (touched.Count > 0) Tellum.Instance?.sendRequest(new RequestPlayerHit(pmahsKey, touched));
            yield return Wait.Seconds(interval);
        }
    }

    /// <summary>Shows effects at random places in the zone: once, or again in every interval.</summary>
    IEnumerator<Wait> Strew(bool loops)
    {
        float end = Clock.Now + duration, window = stagger < 0 ? interval : stagger;
        window = MathF.Min(window, loops ? interval : duration);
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
        if (!TryDropPoint(out var at)) return;
        var place = new Vector3(Game.getEntityContainer().Transform.ToLocal(at), 0);
        if (NodeParticle.SpawnMonsterParticleAt(caster, vfx, place, life) is { } effect) TimedKill.Ensure(effect, PlayLength(effect, life));
    }

    /// <summary>How long an effect plays: to the end of its last clip or particle. What repeats stays as long as told.</summary>
    static float PlayLength(SceneObject effect, float told)
    {
        var animators = new List<Animator>();
        effect.GetAllBelow(animators, true);
        var systems = new List<ParticleSystem>();
        effect.GetAllBelow(systems, true);
        float longest = animators.SelectMany(static it => it.Set?.States ?? []).Select(static state => state.Clip?.Length ?? 0)
            .Concat(systems.Where(static it => !it.Loop).Select(static it => it.Delay.Y + it.Duration + it.Lifetime.Y))
            .Where(float.IsFinite).DefaultIfEmpty().Max();
        return MathF.Max(told, MathF.Min(longest, MaxDropLife));
    }

    /// <summary>The middle for a single effect, else anywhere in the zone, but not behind a wall.</summary>
    bool TryDropPoint(out Vector2 at)
    {
        at = center;
        for (int i = 0; i < DropTries; i++)
        {
            if (count > 1 || i > 0)
                at = center + new Vector2(Random.Shared.NextSingle() - 0.5f, Random.Shared.NextSingle() - 0.5f) * size;
            if (!Blockers.Cover(at)) return true;
        }
        return false;
    }
}
