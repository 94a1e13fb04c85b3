/*
 * Finds and tests targets for skills, and applies the targets that a node names. The Input methods
 * turn a request into a list of strings, which is the answer, while the Execute methods act on a
 * node and answer nothing. In NodeRange the mode of a request leads to Find or Validate; once a
 * target is known, both go on to Reach, which answers at once or leaves the answer to a charge.
 * Box searches share one static buffer of hits, so the result of one must be used up before the
 * next begins. Ranges of the automatic attack are kept on the Combat instance, where Execute and
 * Reach write them.
 */
using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Skills;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>The target of a skill, and whether it is in range.</summary>
static class NodeRange
{
    const string NobodyThere = "No available targets found!";
    static readonly Hit[] hits = new Hit[64];

    /// <summary>Whether one entity faces another.</summary>
    public static bool isInSight(Entity? source, Entity? target)
    {
        // Without a living object on both sides the answer is false, so a null target is allowed
        // here.
        if (source?.eGO.OrNull()?.Transform is not { } own || target?.eGO.OrNull()?.Transform is not { } other) return false;
        // Only the horizontal side counts, and a negative scale means looking left. Two entities
        // at the same X count as "on the right", so a caster at 5 that looks right sees a target
        // at 5, and one that looks left does not.
        bool looksLeft = own.Scale.X < 0, isOnLeft = other.WorldPosition.X < own.WorldPosition.X;
        return looksLeft == isOnLeft;
    }

    static void Face(Entity caster, Entity target)
    {
        // At equal X the caster turns right, which agrees with isInSight: after Face the target is
        // in sight.
        bool isOnRight = target.eGO!.Transform.WorldPosition.X >= caster.eGO!.Transform.WorldPosition.X;
        caster.direction = isOnRight ? Entity.Direction.Right : Entity.Direction.Left;
    }

    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame()) return;
        var target = NodeKeys.Find((string?)node["Target"]);
        // An unknown, destroyed or missing target clears the caster's target, so that no earlier
        // one is kept.
        if (target?.getGameObject().IsAlive() != true || !caster.getGameObject().IsAlive())
        {
            caster.target = null;
            return;
        }
        caster.setTarget(target);
        // The ranges and the skill's action matter only for this client's player while a node of
        // one of the slots is played. Other casters go straight to Face.
        if (caster.isMainPlayer && CombatPlayer.CurrentNodeSlot is >= 0 and var slot && Combat.Instance is { } driver)
        {
            float hRange = node.Read("HRange", 0f), vRange = node.Read("VRange", 0f);
            var action = OwnSkill.ActionOf(slot);
            bool isAutoAttack = slot == 0 && action == Skill.ActionType.Auto;
            // Ranges are stored only if both are above zero, so a node without them keeps the old
            // ones. The early return comes after setTarget: a skill above flex gets its target but
            // does not turn the caster.
            if (isAutoAttack && hRange > 0 && vRange > 0) (driver.autoHRange, driver.autoVRange) = (hRange, vRange);
            else if (Skill.IsAboveFlex(action)) return;
        }
        Face(caster, target);
    }

    /// <summary>Finds a target, or tests the one that the player has chosen.</summary>
    public static List<string> Input(Entity caster, JObject request) => request.Need<string>("mode") switch
    {
        "find" => Find(caster, request),
        "validate" => Validate(caster, request),
        var mode => [mode],
    };

    static List<string> Find(Entity caster, JObject request)
    {
        bool isHostile = request.Need<string>("type") == "Hostile";
        var target = FindTarget(caster, isHostile, request.Need<float>("hrange"), request.Need<float>("vrange"));
        // The caster's target is still the one from before the search here. If there is one, the
        // player is told that it is out of range, otherwise that nobody is there.
        if (target == null) return Refuse("find", caster.target != null ? Combat.OutOfRange : NobodyThere);
        caster.setTarget(target);
        return Reach(caster, target, request);
    }

    static List<string> Validate(Entity caster, JObject request)
    {
        // A target that cannot be found or is defeated is refused before any range is tested.
        // Reach does not check for defeat itself.
        if (NodeKeys.Find(request.Need<string>("target")) is { IsDefeated: false } target) return Reach(caster, target, request);
        SetSlotToCD(request.Need<int>("slot"));
        return Refuse("validate", NobodyThere);
    }

    /// <summary>The automatic attack is tried again only a moment later.</summary>
    static void SetSlotToCD(int slot)
    {
        if (OwnSkill.ActionOf(slot) == Skill.ActionType.Auto) Combat.getSlot(0)?.showCooldown(100);
    }

    /// <summary>Says whether the target is in range; charges at it if it is too far away.</summary>
    static List<string> Reach(Entity caster, Entity target, JObject request)
    {
        string mode = request.Need<string>("mode");
        float hRange = request.Need<float>("hrange"), vRange = request.Need<float>("vrange");
        int slot = request.Need<int>("slot");
        var action = OwnSkill.ActionOf(slot);
        var driver = Combat.Instance!;
        // The caster turns before the range is tested, so he faces the target even if the answer
        // is a refusal. Flex skills and those above them do not turn him.
        if (target.eGO.IsAlive() && caster.eGO.IsAlive() && !Skill.IsFlexOrAbove(action)) Face(caster, target);
        // Stored before the range test too, so the values are up to date while the caster still
        // has to come closer.
        if (slot == 0 && Combat.isSkillAuto(0)) (driver.autoHRange, driver.autoVRange) = (hRange, vRange);
        // The positive answer is built early because the charge below may have to keep it for
        // later.
        List<string> found = [mode, "true", target.TargetString];
        if (Combat.isTargetInRange(caster, target, hRange, vRange))
        {
            // A target within range no longer has to be followed.
            driver.AutoAttackTarget = null;
            return found;
        }
        bool isAuto = action == Skill.ActionType.Auto;
        // The automatic attack charges only when it was asked to find a target. Other skills
        // charge in either mode, but only if the request allows it.
        bool mayCharge = isAuto ? mode == "find" : request.Read("charge", false);
        if (mayCharge)
        {
            bool hasBegun = caster.Charge(slot, hRange, vRange, request.Read("holdAtRange", false));
            // A charge may have begun and still leave no charging slot. Nothing would then carry
            // the answer, so it is given now as a refusal.
            if (!hasBegun || driver.ExecutionState.ChargingSlot == null) return [mode, "false"];
            driver.ExecutionState.SetChargePacket(found, (string?)request["contextId"]);
            // The answer is sent when the charge arrives.
            return [];
        }
        // Without a charge, "find" answers "true" even when the target is out of range: it reports
        // who was found, not that he can be reached.
        if (mode == "find") return found;
        // This call has to come before the return, which reads AutoAttackTarget to choose between
        // a silent refusal and one with a message.
        if (isAuto) driver.FollowTarget(target);
        // The automatic attack is not the player's own press, so it needs no message when it is out of range.
        return isAuto && driver.AutoAttackTarget != target ? [mode, "false"] : Refuse(mode, Combat.OutOfRange);
    }

    static List<string> Refuse(string mode, string message)
    {
        Combat.Instance!.DisplayCombatMessage(message);
        return [mode, "false"];
    }

    /// <summary>The nearest entity in front of the caster, else around him, else anywhere in view.</summary>
    static Entity? FindTarget(Entity caster, bool isHostile, float hRange, float vRange) =>
        FindInBox(caster, isHostile, true, hRange, vRange)
        ?? FindInBox(caster, isHostile, false, hRange, vRange)
        ?? Nearest(caster, Area.currentArea!.allEntities.Where(it => it.eGO.IsAlive() && Suits(caster, it, isHostile)));

    /// <summary>
    /// Returns the nearest fitting entity that the box touches, or null if there is none, so that
    /// FindTarget goes on to its next search.
    /// </summary>
    static Entity? FindInBox(Entity caster, bool isHostile, bool isAhead, float hRange, float vRange)
    {
        if (!caster.eGO.IsAlive() || Entity.mainPlayer is not { } player) return null;
        var center = caster.eGO.Transform.WorldPosition.AsVector2();
        // The size is scaled by the main player, whoever the caster is.
        var size = NodeHitbox.Scaled(player, hRange, vRange);
        // The box ahead starts at the caster and the other reaches equally far to both sides. With
        // a width of 4 and a caster at 10 who looks right, the centre moves to 12; otherwise the
        // width becomes 8 around 10.
        if (isAhead) center.X += size.X / 2 * (caster.eGO.Transform.Scale.X < 0 ? -1 : 1);
        else size.X *= 2;
        NodeHitbox.ShowBox(center, size);
        int count = Colliders.Box(center, size, 0, hits, new(Layers.Mask("Entities")));
        // Entries past the count may be left over from an earlier search, so they must not be
        // read. Colliders that lead to no entity drop out in OfType.
        var touched = hits.Take(count).Select(static hit => Targetable.Of(hit.Collider)?.target).OfType<Entity>();
        return Nearest(caster, touched.Where(it => Suits(caster, it, isHostile) && (!isAhead || isInSight(caster, it))));
    }

    static bool Suits(Entity caster, Entity it, bool isHostile)
    {
        // The caster never finds himself, nor anyone in another frame or outside the camera.
        if (it == caster || !it.inSameFrame() || !Combat.Instance!.isTargetInCamera(it)) return false;
        return isHostile ? it is { isHostile: true, IsDefeated: false } : it.isPlayer;
    }

    /// <summary>
    /// Null if the sequence is empty. Sorting reads the whole sequence, so the shared buffer is
    /// free again afterwards.
    /// </summary>
    static Entity? Nearest(Entity caster, IEnumerable<Entity> all) => all.Order(new TargetDistanceComparer(caster)).FirstOrDefault();

    /// <summary>
    /// Answers with the monster's name and "Range", then the coordinates of the monster and those
    /// of the player, in this order. If either is missing, the answer ends after the first two
    /// entries.
    /// </summary>
    public static List<string> MonsterInput(string monster, JObject request, long requestTS)
    {
        List<string> answer = [monster, "Range"];
        var found = Area.currentArea?.GetMonsterByTargetString(monster);
        if (found?.inSameFrame() != true || Entity.mainPlayer is not { } player)
        {
            Log.Error("[NodeRange] Monster not found: " + monster);
            return answer;
        }
        return [.. answer, .. NodeKeys.Coordinates(found.getPosition()), .. NodeKeys.Coordinates(player.getPosition())];
    }
}

/// <summary>Several targets at once, the nearest first.</summary>
static class NodeRangeMulti
{
    /// <summary>
    /// Both limits of the view are exclusive: a horizontal position of 1.01 still counts as
    /// visible, 1.02 does not.
    /// </summary>
    const float RightEdge = 1.015f;

    /// <summary>A caster whose target has died takes the next one of the list.</summary>
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        // Only a dead target is replaced. A caster without any target, or with a living one, keeps
        // what he has.
        if (!caster.inSameFrame() || caster.target is not { currentState: Entity.State.Dead }) return;
        if (node.Who("Targets").Find(static it => it.currentState != Entity.State.Dead) is { } next) caster.target = next;
    }

    public static List<string> Input(Entity caster, JObject request)
    {
        int most = request.Need<int>("max");
        float hRange = request.Need<float>("hrange"), vRange = request.Need<float>("vrange");
        var all = request.Need<string>("target") == "Hostile" ? FoesAround(caster) : PlayersAround(caster);
        // Sorting has to come before Take, so that a small maximum keeps the nearest targets and
        // not merely the first ones listed.
        var reached = all.Where(it => Combat.isTargetInRange(caster, it, hRange, vRange)).Order(new TargetDistanceComparer(caster));
        List<string> found = [.. reached.Take(most).Select(static it => it.TargetString)];
        if (found.Count > 0) return ["true", .. found];
        Combat.Instance?.DisplayCombatMessage("No targets found or out of range!");
        return ["false"];
    }

    static IEnumerable<Entity> FoesAround(Entity caster) => Area.currentArea!.GetMonstersInFrame(caster.Frame)
        .Where(static it => it is { isHostile: true, IsDefeated: false } && isTargetInCamera(it));

    static IEnumerable<Entity> PlayersAround(Entity caster) => Entity.GetPlayersInCell(caster.Frame ?? "")
        .Where(static it => it.currentState != Entity.State.Dead);

    static bool isTargetInCamera(Entity target)
    {
        if (target.eGO.OrNull() is not { } body) return false;
        // Only the horizontal position is tested. Without a camera every target that has an object
        // counts as visible.
        return Engine.Graphics.Camera.Main is not { } camera || camera.WorldToView(body.Transform.WorldPosition).X is > 0 and < RightEdge;
    }
}

/// <summary>Whether the player's target is in range.</summary>
static class NodeConditionalRange
{
    public static List<string> Input(Entity caster, JObject request)
    {
        // The target is the main player's, but the distance is measured from the caster.
        if (Entity.mainPlayer?.target is not { currentState: not Entity.State.Dead } target) return ["false"];
        return [Combat.isTargetInRange(caster, target, request.Need<float>("hrange"), request.Need<float>("vrange")) ? "true" : "false"];
    }
}

/// <summary>Starts a cast; an answer is sent only if it is interrupted.</summary>
static class NodeCast
{
    public static List<string> Input(Entity caster, JObject request)
    {
        string slot = request.Need<string>("slot"), context = request.Read("contextId", "");
        // For the own player ResponseAttackInput has put netDelay into the request: half of a
        // plausible trip, so 120 ms become 60.
        Combat.Instance?.StartCast(slot, context, request.Read("Time", 0), request.Read("MoveBreak", false), request.Read("netDelay", 0));
        return [];
    }
}

/// <summary>Pushes or pulls several targets together.</summary>
static class NodeMoveTargets
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        string targets = node.Read("Targets", "");
        if (!caster.inSameFrame() || targets == "") return;
        // Names that lead to no entity and targets that are dead are left out, so the group may be
        // smaller than the list, or empty.
        var living = targets.Split(',').Select(NodeKeys.Find).OfType<Entity>().Where(static it => it.currentState != Entity.State.Dead);
        CombatMovement.GroupMove(caster, [.. living], node.Need<float>("OffsetX"), node.Read("OffsetY", 0f), node.Need<int>("Duration"));
    }
}
