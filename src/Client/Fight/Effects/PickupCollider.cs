using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Something on the ground that a skill has left for its caster to pick up.</summary>
public sealed class PickupCollider : Component
{
    const float RequestRetrySeconds = 0.5f, CollectTime = 2;

    [PerVisit] static readonly Dictionary<int, PickupCollider> ActivePickups = [];
    static readonly Color Unseen = new(1, 0.84f, 0, 0.8f);

    int id;
    string owner = "", collectPrefab = "", collectSound = "";
    Vector2 size;
    float lastRequest = -1;

    bool isOwner => Entity.mainPlayer?.TargetString == owner;

    public static void Spawn(Entity caster, JObject node)
    {
        if (!caster.inSameFrame() || caster.eGO.OrNull()?.Transform.Parent is not { } ground) return;
        int id = node.Need<int>("PickupId");
        var place = new Vector3(node.Need<float>("X"), node.Need<float>("Y"), 0);
        var it = new SceneObject($"Pickup_{id}", ground);
        it.Transform.Position = place;
        var pickup = it.Add<PickupCollider>();
        pickup.id = id;
        pickup.owner = caster.TargetString;
        pickup.collectPrefab = node.Read("CollectPrefab", "");
        pickup.collectSound = node.Read("CollectSound", "");
        float width = node.Read("CollisionWidth", 1f), height = node.Read("CollisionHeight", 1f);
        pickup.size = new(caster.ScaleToEntity(width, true), caster.ScaleToEntity(height, false));
        if (Show(caster, node.Read("Prefab", ""), it.Transform) == null) pickup.ShowPlaceholder();
        ParticlesManager.Instance?.QueueClassParticle(pickup.collectPrefab, (caster as Player)?.classBundle);
        PlaySound(node.Read("SpawnSound", ""), it.Transform, caster.isMainPlayer);
        if (node.Read("Timeout", 0) is >= 1 and var life) TimedKill.Ensure(it, life / 1000f);
        ActivePickups[id] = pickup;
    }

    static SceneObject? Show(Entity? caster, string name, Transform parent)
    {
        if (name == "") return null;
        ParticlesManager.Instance?.QueueClassParticle(name, (caster as Player)?.classBundle);
        if (ParticlesManager.Instance?.GetParticle(name, caster) is not { } template) return null;
        var made = template.Instantiate(parent, false, false);
        Combat.ScaleVFXUnderParent(made);
        Combat.ApplyZOrder(made, 0);
        made.IsActive = true;
        return made;
    }

    /// <summary>A pickup without art gets a plain mark.</summary>
    void ShowPlaceholder()
    {
        var box = new SceneObject("Placeholder", Transform);
        box.Transform.Scale = new(size, 1);
        var picture = box.Add<SpriteRenderer>();
        picture.Sprite = new(Texture.White, new(0, 0, 1, 1), new(0.5f), 1);
        picture.Color = Unseen;
        picture.Order = 5;
    }

    static void PlaySound(string sounds, Transform at, bool mine)
    {
        if (sounds == "" || Entity.mainPlayer?.eGO.OrNull() is not { } ear) return;
        AudioManager.PlayPanned(at, ear.Transform, mine ? SFXType.Me : SFXType.NotMe, EmoteManager.PickRandomIfCommas(sounds));
    }

    protected override void OnEnabled() => Hear(Area.changingMaps, Object.DestroyNow);

    protected override void OnFixedStep()
    {
        if (!isOwner || lastRequest >= 0 && Clock.Now - lastRequest < RequestRetrySeconds) return;
        var at = Transform.WorldPosition.AsVector2();
        var reach = Rect.FromCorners(at - size / 2, at + size / 2);
        if (Entity.mainPlayer?.eGO.OrNull()?.Get<CapsuleCollider>() is not { } body || !body.Bounds.Overlaps(reach)) return;
        lastRequest = Clock.Now;
        Tellum.Instance?.sendRequest(new RequestPickupCollect(id));
    }

    /// <summary>Its owner has picked it up.</summary>
    public static void PlayCollect(int id)
    {
        if (ActivePickups.GetValueOrDefault(id) is not { } pickup || !pickup.IsAlive()) return;
        PlaySound(pickup.collectSound, pickup.Transform, pickup.isOwner);
        if (CombatPlayer.ProjectileContainer is not { } holder) return;
        if (Show(NodeKeys.Find(pickup.owner), pickup.collectPrefab, holder) is not { } effect) return;
        effect.Transform.WorldPosition = pickup.Transform.WorldPosition;
        TimedKill.Ensure(effect, effect.GetBelow<ParticleSystem>() is { } dust ? dust.Duration + dust.Lifetime.Y : CollectTime);
    }

    public static void DestroyById(int id)
    {
        if (ActivePickups.Remove(id, out var pickup) && pickup.IsAlive()) pickup.Object.Destroy();
    }

    public static void DestroyAll()
    {
        foreach (int id in ActivePickups.Keys.ToArray()) DestroyById(id);
    }

    protected override void OnDestroyed()
    {
        if (ActivePickups.GetValueOrDefault(id) == this) ActivePickups.Remove(id);
    }
}
