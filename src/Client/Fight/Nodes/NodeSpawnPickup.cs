/*
 * Puts a pickup on the ground beside its caster's object, with an effect or a plain mark, a sound
 * and perhaps a limited life. Execute builds the scene object first, then fills in the
 * PickupCollider and registers it last. SpawnVisual and PlaySound do nothing for an empty name, so
 * a node may leave out either.
 */
using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Leaves something on the ground, which only its caster can pick up.</summary>
static class NodeSpawnPickup
{
    static readonly Color Unseen = new(1, 0.84f, 0, 0.8f);

    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        // The caster's own parent becomes the parent of the pickup, so X and Y are local to that
        // ground.
        if (!caster.inSameFrame() || caster.eGO.OrNull()?.Transform.Parent is not { } ground) return;
        int id = node.Need<int>("PickupId");
        var place = new Vector3(node.Need<float>("X"), node.Need<float>("Y"), 0);
        var size = NodeHitbox.Scaled(caster, node.Read("CollisionWidth", 1f), node.Read("CollisionHeight", 1f));
        var it = new SceneObject($"Pickup_{id}", ground);
        it.Transform.Position = place;
        if (SpawnVisual(caster, node.Read("Prefab", ""), it.Transform) == null) CreatePlaceholder(it.Transform, size);
        PlaySound(node.Read("SpawnSound", ""), it.Transform, caster.isMainPlayer);
        // The node gives milliseconds: 1500 become 1.5 seconds. With 0 or no value the pickup gets
        // no time limit.
        if (node.Read("Timeout", 0) is >= 1 and var life) TimedKill.Ensure(it, life / 1000f);

        var pickup = it.Add<PickupCollider>();
        pickup.PickupId = id;
        pickup.Owner = caster.TargetString;
        pickup.Size = size;
        pickup.CollectPrefab = node.Read("CollectPrefab", "");
        pickup.CollectSound = node.Read("CollectSound", "");
        ParticlesManager.Instance?.QueueClassParticle(pickup.CollectPrefab, (caster as Player)?.classBundle);
        // Registering comes last, when the id, owner and size are set.
        pickup.Register();
    }

    /// <returns>Null for an effect that nobody has.</returns>
    public static SceneObject? SpawnVisual(Entity? caster, string name, Transform parent)
    {
        if (name == "") return null;
        ParticlesManager.Instance?.QueueClassParticle(name, (caster as Player)?.classBundle);
        // The effect is requested just before, yet there may still be no template; null then makes
        // Execute draw the placeholder.
        if (ParticlesManager.Instance?.GetParticle(name, caster) is not { } template) return null;
        var made = template.Instantiate(parent, false, false);
        Combat.ScaleVFXUnderParent(made);
        Combat.ApplyZOrder(made, 0);
        made.IsActive = true;
        return made;
    }

    /// <summary>A pickup without art gets a plain mark.</summary>
    static void CreatePlaceholder(Transform parent, Vector2 size)
    {
        var box = new SceneObject("Placeholder", parent);
        box.Transform.Scale = new(size, 1);
        var picture = box.Add<SpriteRenderer>();
        // The sprite measures one unit, so the scale above gives it exactly the size of the
        // pickup's collider.
        picture.Sprite = new(Texture.White, new(0, 0, 1, 1), new(0.5f), 1);
        picture.Color = Unseen;
        picture.Order = 5;
    }

    public static void PlaySound(string sounds, Transform at, bool mine)
    {
        if (sounds == "" || Entity.mainPlayer?.eGO.OrNull() is not { } ear) return;
        AudioManager.PlayPanned(at, ear.Transform, mine ? SFXType.Me : SFXType.NotMe, EmoteManager.PickRandomIfCommas(sounds));
    }
}
