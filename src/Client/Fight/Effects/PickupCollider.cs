/*
 * Lets the local player collect a pickup that it owns, with the server deciding. Register makes
 * the pickup known by its id; in each fixed step the owner's client tests for overlap and sends a
 * request, but removes nothing itself. Server messages then reach the pickup through the static
 * methods, which play the collect effect or destroy it. A map change destroys it as well.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>Something on the ground that a skill has left for its caster to pick up.</summary>
public sealed class PickupCollider : Component
{
    const float RequestRetrySeconds = 0.5f, CollectVfxFallbackSeconds = 2;

    [PerVisit] static readonly Dictionary<int, PickupCollider> ActivePickups = [];

    [CodeOnly] public int PickupId;
    [CodeOnly] public string Owner = "", CollectPrefab = "", CollectSound = "";
    /// <summary>The area in which its owner collects it.</summary>
    [CodeOnly] public Vector2 Size;
    float lastRequest = -1;

    bool isOwner => Entity.mainPlayer?.TargetString == Owner;

    /// <summary>From now on the server's messages find it.</summary>
    public void Register() => ActivePickups[PickupId] = this;

    protected override void OnEnabled() => Hear(Area.changingMaps, Object.DestroyNow);

    protected override void OnFixedStep()
    {
        if (isOwner && CheckPlayerOverlap()) Collect();
    }

    bool CheckPlayerOverlap()
    {
        var at = Transform.WorldPosition.AsVector2();
        // Size is the full width and height: at (5, 5) with Size (2, 4), the area runs from (4, 3)
        // to (6, 7).
        return Entity.mainPlayer?.eGO.OrNull()?.Get<CapsuleCollider>() is { } body
            && body.Bounds.Overlaps(Rect.FromCorners(at - Size / 2, at + Size / 2));
    }

    /// <summary>Asks the server for it, and again after a while if no answer comes.</summary>
    void Collect()
    {
        // A negative lastRequest means that nothing has been sent yet, so the first request goes
        // out at once and later ones at least half a second apart.
        if (lastRequest >= 0 && Clock.Now - lastRequest < RequestRetrySeconds) return;
        lastRequest = Clock.Now;
        Tellum.Instance?.sendRequest(new RequestPickupCollect(PickupId));
    }

    /// <summary>Its owner has picked it up.</summary>
    public static void PlayCollect(int id)
    {
        if (ActivePickups.GetValueOrDefault(id) is not { } pickup || !pickup.IsAlive()) return;
        NodeSpawnPickup.PlaySound(pickup.CollectSound, pickup.Transform, pickup.isOwner);
        if (CombatPlayer.ProjectileContainer is not { } holder) return;
        if (NodeSpawnPickup.SpawnVisual(NodeKeys.Find(pickup.Owner), pickup.CollectPrefab, holder) is not { } effect) return;
        effect.Transform.WorldPosition = pickup.Transform.WorldPosition;
        // A particle effect with Duration 1 and Lifetime.Y 0.5 is kept for 1.5 seconds; one
        // without particles gets the fallback.
        float life = effect.GetBelow<ParticleSystem>() is { } dust ? dust.Duration + dust.Lifetime.Y : CollectVfxFallbackSeconds;
        TimedKill.Ensure(effect, life);
    }

    public static void DestroyById(int id)
    {
        // Removing the entry first means that a repeated message for the same id does nothing.
        if (ActivePickups.Remove(id, out var pickup) && pickup.IsAlive()) pickup.Object.Destroy();
    }

    public static void DestroyAll()
    {
        foreach (int id in ActivePickups.Keys.ToArray()) DestroyById(id);
    }

    protected override void OnDestroyed()
    {
        // The id may belong to a newer pickup by now, whose entry must stay.
        if (ActivePickups.GetValueOrDefault(PickupId) == this) ActivePickups.Remove(PickupId);
    }
}
