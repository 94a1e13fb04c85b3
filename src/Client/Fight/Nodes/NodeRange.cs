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
    const string OutOfRange = "Target out of range! Move closer to your target.", NobodyThere = "No available targets found!";
    static readonly Hit[] hits = new Hit[64];

    /// <summary>Whether one entity faces another.</summary>
    public static bool isInSight(Entity? source, Entity? target) => source?.eGO.OrNull() is { } own && target?.eGO.OrNull() is { } other
        && own.Transform.Scale.X < 0 == other.Transform.WorldPosition.X < own.Transform.WorldPosition.X;

    static void Face(Entity caster, Entity target) =>
        caster.direction = target.eGO!.Transform.WorldPosition.X >= caster.eGO!.Transform.WorldPosition.X ? Entity.Direction.Right : Entity.Direction.Left;

    static Skill.ActionType ActionOf(int slot) => Entity.myPlayerData.ClassData.getSkill(slot)?.Action ?? Skill.ActionType.Regular;

    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame()) return;
        if (NodeKeys.Find((string?)node["Target"]) is not { } target || !target.getGameObject().IsAlive() || !caster.getGameObject().IsAlive())
        {
            caster.target = null;
            return;
        }
        caster.setTarget(target);
        if (caster.isMainPlayer && CombatPlayer.CurrentNodeSlot is >= 0 and var slot && Combat.Instance is { } driver)
        {
            var (h, v, action) = (node.Read("HRange", 0f), node.Read("VRange", 0f), ActionOf(slot));
            if (h > 0 && v > 0 && action == Skill.ActionType.Auto && slot == 0) (driver.autoHRange, driver.autoVRange) = (h, v);
            else if (Skill.IsAboveFlex(action)) return;
        }
        Face(caster, target);
    }

    static bool Suits(Entity caster, Entity? it, bool monsters) =>
        it != null && it != caster && it.inSameFrame() && (monsters ? it is { isHostile: true, IsDefeated: false } : it.isPlayer) && Combat.Instance!.isTargetInCamera(it);

    /// <summary>The nearest entity in a box in front of the caster, or around him.</summary>
    static Entity? FindEntity(Entity caster, bool monsters, bool checkSight, float hRange, float vRange)
    {
        if (!caster.eGO.IsAlive() || Entity.mainPlayer is not { } player) return null;
        var at = caster.eGO.Transform.WorldPosition;
        float w = player.ScaleToEntity(hRange, true), h = player.ScaleToEntity(vRange, false), ahead = checkSight ? w / 2 * (caster.eGO.Transform.Scale.X < 0 ? -1 : 1) : 0;
        var (center, size) = (new Vector2(at.X + ahead, at.Y), new Vector2(checkSight ? w : 2 * w, h));
        NodeHitbox.ShowBox(center, size);
        int count = Colliders.Box(center, size, 0, hits, new(Layers.Mask("Entities")));
        return Nearest(caster, hits.Take(count).Select(static hit => Targeting(hit.Collider)).Where(it => Suits(caster, it, monsters) && (!checkSight || isInSight(caster, it)))!);
    }

    static Entity? Targeting(Collider body) => Targetable.Of(body)?.target;
    static Entity? Nearest(Entity caster, IEnumerable<Entity> all) => all.Order(new TargetDistanceComparer(caster)).FirstOrDefault();

    /// <summary>Finds a target, or tests the one that the player has chosen; charges at it if it is too far away.</summary>
    public static List<string> Input(Entity caster, JObject request)
    {
        string mode = request.Need<string>("mode");
        var (h, v, slot) = (request.Need<float>("hrange"), request.Need<float>("vrange"), request.Need<int>("slot"));
        var driver = Combat.Instance!;
        List<string> Refuse(string message)
        {
            driver.DisplayCombatMessage(message);
            return [mode, "false"];
        }
        Entity? target = null;
        if (mode == "find")
        {
            bool hostile = request.Need<string>("type") == "Hostile";
            target = FindEntity(caster, hostile, true, h, v) ?? FindEntity(caster, hostile, false, h, v) ?? Nearest(caster, Area.currentArea!.allEntities.Where(it => it.eGO.IsAlive() && Suits(caster, it, hostile)));
            if (target == null) return Refuse(caster.target != null ? OutOfRange : NobodyThere);
            caster.setTarget(target);
        }
        else if (mode == "validate")
        {
            target = NodeKeys.Find(request.Need<string>("target"));
            if (target is not { IsDefeated: false })
            {
                if (ActionOf(slot) == Skill.ActionType.Auto) driver.getSlot(0)?.showCooldown(100);
                return Refuse(NobodyThere);
            }
        }
        if (target == null) return [mode];

        var action = ActionOf(slot);
        if (target.eGO.IsAlive() && caster.eGO.IsAlive() && !Skill.IsFlexOrAbove(action)) Face(caster, target);
        if (driver.isSkillAuto(0) && slot == 0) (driver.autoHRange, driver.autoVRange) = (h, v);
        List<string> found = [mode, "true", target.TargetString];
        if (Combat.isTargetInRange(caster, target, h, v))
        {
            driver.AutoAttackTarget = null;
            return found;
        }
        bool mayCharge = action == Skill.ActionType.Auto ? mode == "find" : request.Read("charge", false);
        if (!mayCharge)
        {
            if (mode == "find") return found;
            if (action == Skill.ActionType.Auto) driver.FollowTarget(target);
            // The automatic attack is not the player's own press, so it needs no message when it is out of range.
            return action == Skill.ActionType.Auto && driver.AutoAttackTarget != target ? [mode, "false"] : Refuse(OutOfRange);
        }
        if (!caster.Charge(slot, h, v, request.Read("holdAtRange", false)) || driver.ExecutionState.ChargingSlot == null) return [mode, "false"];
        driver.ExecutionState.SetChargePacket(found, (string?)request["contextId"]);
        // The answer is sent when the charge arrives.
        return [];
    }

    public static List<string> MonsterInput(string monster, JObject request, long requestTS)
    {
        List<string> answer = [monster, "Range"];
        if (Area.currentArea?.GetMonsterByTargetString(monster) is not { } found || !found.inSameFrame() || Entity.mainPlayer is not { } player)
        {
            Log.Error("[NodeRange] Monster not found: " + monster);
            return answer;
        }
        var (own, other) = (found.getPosition(), player.getPosition());
        answer.AddRange([NodeKeys.Text(own.X), NodeKeys.Text(own.Y), NodeKeys.Text(other.X), NodeKeys.Text(other.Y)]);
        return answer;
    }
}

/// <summary>Several targets at once, the nearest first.</summary>
static class NodeRangeMulti
{
    const float RightEdge = 1.015f;

    /// <summary>A caster whose target has died takes the next one of the list.</summary>
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (caster.inSameFrame() && caster.target is { currentState: Entity.State.Dead } && node.Who("Targets").Find(static it => it.currentState != Entity.State.Dead) is { } next) caster.target = next;
    }

    static bool isTargetInCamera(Entity target) => target.eGO.OrNull() is { } it && (Engine.Graphics.Camera.Main is not { } camera || camera.WorldToView(it.Transform.WorldPosition).X is > 0 and < RightEdge);

    public static List<string> Input(Entity caster, JObject request)
    {
        var (most, h, v, hostile) = (request.Need<int>("max"), request.Need<float>("hrange"), request.Need<float>("vrange"), request.Need<string>("target") == "Hostile");
        IEnumerable<Entity> all = hostile ? Area.currentArea!.GetMonstersInFrame(caster.Frame).Where(static it => it is { isHostile: true, IsDefeated: false }) : Entity.GetPlayersInCell(caster.Frame ?? "").Where(static it => it.currentState != Entity.State.Dead);
        List<string> found = [.. all.Where(it => Combat.isTargetInRange(caster, it, h, v) && (!hostile || isTargetInCamera(it))).Order(new TargetDistanceComparer(caster)).Take(most).Select(static it => it.TargetString)];
        if (found.Count > 0) return ["true", .. found];
        Combat.Instance?.DisplayCombatMessage("No targets found or out of range!");
        return ["false"];
    }
}

/// <summary>Whether the player's target is in range.</summary>
static class NodeConditionalRange
{
    public static List<string> Input(Entity caster, JObject request) =>
        [Entity.mainPlayer?.target is { currentState: not Entity.State.Dead } target && Combat.isTargetInRange(caster, target, request.Need<float>("hrange"), request.Need<float>("vrange")) ? "true" : "false"];
}

/// <summary>Starts a cast; an answer is sent only if it is interrupted.</summary>
static class NodeCast
{
    public static List<string> Input(Entity caster, JObject request)
    {
        Combat.Instance?.StartCast(request.Need<string>("slot"), request.Read("contextId", ""), request.Read("Time", 0), request.Read("MoveBreak", false), request.Read("netDelay", 0));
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
        var all = targets.Split(',').Select(NodeKeys.Find).OfType<Entity>().Where(static it => it.currentState != Entity.State.Dead).ToList();
        CombatMovement.GroupMove(caster, all, node.Need<float>("OffsetX"), node.Read("OffsetY", 0f), node.Need<int>("Duration"));
    }
}
