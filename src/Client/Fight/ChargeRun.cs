using System.Numerics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>The charge at a target that a skill does not reach yet.</summary>
public sealed class ChargeRun(Player player) : ICharge
{
    const float chargeSpeedMultiplier = 2.5f, Near = 0.9f, stoppingDistance = 0.05f;
    const int MostChases = 5, MostDetours = 2;
    // Friends at one enemy: how far from each other they stand, and where those do who find the first place taken.
    const float Apart = 1.9f, Closer = 1.2f, Aside = 1.7f;

    /// <summary>After this time everybody has heard where he stands.</summary>
    const float SettleTime = 4;

    /// <summary>Where he runs to, and where he has just arrived.</summary>
    Vector3? chargeSnapshotDest, stand;
    Vector3? chargeSnapshotTargetFp;
    string? chargeSnapshotTargetTs;
    float lastChargeRange, lastChargeVRange, arrivedAt;
    int chases, detours;
    bool holds, isFast;

    EntityMovementUpdater mover => player.moveUpdater!;
    static float Now => Host.Current.Clock.Now;
    static SkillExecutionState? Skills => Combat.Instance?.ExecutionState;

    /// <summary>The position beside a target from which a skill reaches it.</summary>
    /// <param name="exact">Stops at exactly that distance, even if it has to step back.</param>
    public static Vector3 ComputeChargeDestination(Entity player, Entity target, float chargeRange, float chargeVRange, bool exact)
    {
        Vector3 own = player.GetFootprintLocalPosition(), other = target.GetFootprintLocalPosition(), at = player.eGO!.Transform.Position;
        float overFeet = at.Y - own.Y;
        if (!exact && Combat.getRangeDistance(player, target) <= Near * chargeRange)
        {
            float reach = target.GetFootprintHeight() / 2 + chargeVRange / 2;
            return new(at.X, other.Y + (own.Y < other.Y ? -reach : reach) + overFeet, other.Z);
        }
        bool isLeft = own.X <= other.X;
        float edge = target.GetFootprintEdgeLocalPosition(isLeft).X;
        return new(isLeft ? edge - chargeRange : edge + chargeRange, other.Y + overFeet, other.Z);
    }

    /// <summary>The nearest position from which a skill reaches the target.</summary>
    static Vector3 ComputeHoldAtRangeDestination(Entity player, Entity target, float hRange, float vRange)
    {
        Vector3 own = player.GetFootprintLocalPosition(), other = target.GetFootprintLocalPosition(), at = player.eGO!.Transform.Position;
        if (hRange < Combat.getRangeDistance(player, target))
        {
            bool isLeft = own.X < other.X;
            float reach = Near * hRange + player.GetFootprintWidth() / 2;
            at.X += target.GetFootprintEdgeLocalPosition(isLeft).X - own.X + (isLeft ? -reach : reach);
        }
        if (vRange < Combat.getRangeDistanceVertical(player, target))
        {
            float reach = target.GetFootprintHeight() / 2 + Near * vRange + player.GetFootprintHeight() / 2;
            at.Y += other.Y - own.Y + (own.Y < other.Y ? -reach : reach);
        }
        return at with { Z = other.Z };
    }

    /// <summary>Another place from which a skill reaches the target, if a friend stands at this one already.</summary>
    /// <param name="left">How many free places are left to others.</param>
    public static Vector3 BesideFriends(Entity player, Entity target, Vector3 place, float hRange, float vRange, int left = 0)
    {
        var ground = Game.getEntityContainer().Transform;
        float apart = Apart * ground.WorldScale.Y;
        var friends = Friends(player).Where(friend => friend != target).Select(friend => ground.ToWorld(friend.getPosition())).ToList();
        if (!friends.Exists(friend => Vector2.Distance(friend, ground.ToWorld(place.AsVector2())) < apart)) return place;

        Vector3 own = player.GetFootprintLocalPosition(), other = target.GetFootprintLocalPosition(), at = player.eGO!.Transform.Position;
        float overFeet = at.Y - own.Y, side = place.X <= other.X ? 1 : -1, across = 2 * (other.X - place.X);
        float width = hRange + (player.GetFootprintWidth() + target.GetFootprintWidth()) / 2;
        float height = vRange + (player.GetFootprintHeight() + target.GetFootprintHeight()) / 2;
        foreach (var (x, y) in ((float, float)[])
        [
            (side * Closer, -Aside), (side * Closer, Aside), (across, 0), (across - side * Closer, -Aside), (across - side * Closer, Aside),
            (-side * Apart, 0), (0, -2 * Aside), (0, 2 * Aside),
        ])
        {
            var next = place + new Vector3(x, y, 0);
            bool reaches = MathF.Abs(next.X - other.X) <= width && MathF.Abs(next.Y - overFeet - other.Y) <= height;
            if (reaches && FreeGround.CanStand(ground.ToWorld(next.AsVector2()), friends, apart) && left-- == 0) return next;
        }
        return place;
    }

    /// <summary>All other players who stand in the cell.</summary>
    static IEnumerable<Player> Friends(Entity player) => Entity.GetPlayersInCell(player.Frame ?? "")
        .Where(it => it != player && it.currentState != Entity.State.Dead && it.eGO.IsAlive()
            && it.moveUpdater is not { IsUnderway: true });

    /// <summary>Charges at the target, faster outside of a fight.</summary>
    public void chargeTarget(float hRange, float vRange, bool holdAtRange, bool allowChargeSpeed)
    {
        chargeSnapshotTargetFp = null;
        if (player.target is not { } target || !target.eGO.IsAlive()) return;
        mover.TurnToTarget();
        var dest = holdAtRange ? ComputeHoldAtRangeDestination(player, target, hRange, vRange)
            : ComputeChargeDestination(player, target, hRange, vRange, false);
        dest = BesideFriends(player, target, dest, hRange, vRange);
        if (Away(dest) <= stoppingDistance || Combat.isTargetInRange(player, target, hRange, vRange))
        {
            UseAgain();
            return;
        }
        (chargeSnapshotDest, stand, detours) = (dest, null, 0);
        chargeSnapshotTargetFp = target.GetFootprintLocalPosition();
        chargeSnapshotTargetTs = target.TargetString;
        lastChargeRange = hRange;
        lastChargeVRange = vRange;
        holds = holdAtRange;
        isFast = allowChargeSpeed;
        Run(dest);
    }

    void Run(Vector3 to) => mover.ChargeTo(to, isFast ? chargeSpeedMultiplier : 1);

    float Away(Vector3 place) => Vector2.Distance(place.AsVector2(), mover.Transform.Position.AsVector2());

    /// <summary>The charge has arrived: uses the skill again.</summary>
    void UseAgain()
    {
        if (Skills is not { ChargingSlot: { } slot } skills) return;
        chases = 0;
        skills.CancelCharge();
        UISkillSlots.Instance?.GetSlot(slot)?.UseSkill(false);
    }

    /// <summary>Ends a charge whose target or skill is gone, and cancels a skill whose charge was ended by something else.</summary>
    public void Watch()
    {
        if (mover.isCharging && (player.target?.eGO.IsAlive() != true || Skills?.ChargingSlot == null)) mover.StopWalking(true);
        else if (!mover.isCharging) Combat.Instance?.CancelPendingCharge();
        if (stand is { } place) MakeRoom(place);
    }

    /// <summary>A dash has brought him to an enemy, from where these ranges reach it.</summary>
    public void Arrive(float hRange, float vRange)
    {
        (lastChargeRange, lastChargeVRange) = (hRange, vRange);
        (stand, arrivedAt) = (mover.Transform.Position, Now);
    }

    /// <summary>Friends who arrive at the same moment do not see each other there yet. All but the one with the lowest number then step
    /// aside, between two blows.</summary>
    void MakeRoom(Vector3 place)
    {
        if (mover.targetPosition != default) return;
        bool hasSettled = Now - arrivedAt > SettleTime || Away(place) > 2 * stoppingDistance;
        if (hasSettled || player.target is not { isHostile: true, IsDefeated: false } foe)
        {
            stand = null;
            return;
        }
        bool isBusy = player.IsHeld || player.animation.OrNull() is not { currentAnimation: null, queuedAnimations.Count: 0 }
            || Skills is not { ChargingSlot: null, QueuedSlot: null, HasSlotsProcessing: false, HasSlotsAwaitingInput: false };
        if (isBusy) return;
        int before = Friends(player).Count(it => it.ID < player.ID && Away(new(it.getPosition(), 0)) < Apart / 2);
        if (before == 0) return;
        var next = BesideFriends(player, foe, place, lastChargeRange, lastChargeVRange, before - 1);
        if (next == place) stand = null;
        else (stand, arrivedAt) = (mover.targetPosition = next, Now);
    }

    /// <summary>Moves the player to the end of the charge, also if something blocked it.</summary>
    public void Complete()
    {
        var dest = chargeSnapshotDest;
        int? slot = Skills?.ChargingSlot;
        if (slot != null && dest is { } wanted && player.target is { } target && detours++ < MostDetours
            && BesideFriends(player, target, wanted, lastChargeRange, lastChargeVRange) is var free && free != wanted)
        {
            // A friend was faster.
            chargeSnapshotDest = free;
            Run(free);
            return;
        }
        mover.StopWalking(false);
        mover.TurnToTarget();
        if (slot is not { } number) return;
        if (dest is { } place)
        {
            mover.PutAt(OnGround(place));
            (stand, arrivedAt) = (mover.Transform.Position, Now);
        }
        if (Skills!.ChargePacket.Count == 0)
        {
            // The target may have walked on meanwhile.
            if (chases++ < MostChases && !Combat.isTargetInRange(player, player.target, lastChargeRange, lastChargeVRange))
                chargeTarget(lastChargeRange, lastChargeVRange, holds, isFast);
            else UseAgain();
            return;
        }
        if (Entity.mapHasGeometry) mover.Object.Get<ClientMovementController>()?.BroadcastMovement(true);
        FinalizeRangePacket(number, false);
    }

    /// <summary>An enemy can be thrown over the edge of the map; who follows it there could not walk back.</summary>
    static Vector3 OnGround(Vector3 place)
    {
        const float Step = 1.6f;               // from closer he walks back by himself, and nobody sees him jump
        var free = FreeGround.Nearest(place);
        return Vector3.Distance(free, place) < Step ? place : free;
    }

    /// <summary>Tells the server which targets the skill reaches now.</summary>
    /// <param name="cancel">Whether the player stopped before arriving.</param>
    public void FinalizeRangePacket(int slot, bool cancel)
    {
        if (Skills is not { } skills) return;
        List<string> answer = [slot.ToString(), skills.ChargeContextId ?? "", "Range", .. skills.ChargePacket];
        if (cancel && answer.Count > 3)
        {
            answer.RemoveAt(answer.Count - 1);
            answer[^1] = "false";
        }
        var target = (skills.ChargePacket.Count >= 2 ? Entity.Nearby(skills.ChargePacket[^1]) : null) ?? player.target;
        AppendChargeFootprint(answer, target);
        chargeSnapshotTargetFp = null;
        chargeSnapshotTargetTs = null;
        CombatPlayer.Instance?.SendNodeInput(new(answer));
        skills.CancelCharge();
        if (!cancel) skills.SetSlotProcessing(slot);
    }

    void AppendChargeFootprint(List<string> answer, Entity? target)
    {
        if (!Entity.mapHasGeometry || player.eGO.IsAlive() != true || target?.eGO.IsAlive() != true) return;
        var own = player.GetFootprintLocalPosition();
        var other = chargeSnapshotTargetTs == target.TargetString && chargeSnapshotTargetFp is { } then
            ? then : target.GetFootprintLocalPosition();
        float[] values =
        [
            own.X, own.Y, other.X, other.Y, lastChargeRange, lastChargeVRange,
            player.GetFootprintWidth() / 2, player.GetFootprintHeight() / 2,
            target.GetFootprintWidth() / 2, target.GetFootprintHeight() / 2,
        ];
        foreach (float value in values) answer.Add(value.ToString("R"));
    }

    public void Break() => Combat.Instance?.CancelPendingCharge();

    public void Cancel(bool clearQueue)
    {
        if (clearQueue && Combat.Instance is { } driver) driver.AutoAttackTarget = null;
        if (Skills is not { } skills || !mover.isCharging && skills.ChargingSlot == null) return;
        int? slot = skills.ChargingSlot;
        skills.CancelCharge();
        if (mover.isCharging) mover.StopWalking(false);
        if (clearQueue) skills.ClearQueuedSkill();
        Tellum.Instance?.sendRequest(new RequestCancelCharge(slot ?? -1));
        if (slot is { } number)
        {
            skills.RemoveSlotAwaitingInput(number);
            skills.SetWaitingForServer(false);
        }
        Combat.Instance?.TryAutoFire();
    }
}

static class ChargeOfPlayer
{
    extension(Player player)
    {
        public ChargeRun ChargeRun => player.Part(static it => new ChargeRun((Player)it));
    }

    extension(EntityMovementUpdater mover)
    {
        public void chargeTarget(float hRange, float vRange, bool holdAtRange, bool allowChargeSpeed) =>
            mover.player?.ChargeRun.chargeTarget(hRange, vRange, holdAtRange, allowChargeSpeed);
        public void FinalizeRangePacket(int slot, bool cancel) => mover.player?.ChargeRun.FinalizeRangePacket(slot, cancel);
    }
}
