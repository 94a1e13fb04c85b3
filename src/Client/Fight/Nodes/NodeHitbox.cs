/*
 * Finds the entities that a box touches, ties boxes to a moment of an animation, and starts
 * dashes. The Input methods answer the server: NodeHitbox returns the names at once, while
 * animations and dashes return NodeKeys.Later and answer when they get there. The Execute methods
 * mainly replay the same actions for other players and owe no answer. Boxes pass through
 * AddTargets, which scales and mirrors them, and then Collect, which asks the physics and shares
 * one hit buffer between calls.
 */
using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>The targets that a box in front of the caster touches.</summary>
static class NodeHitbox
{
    /// <summary>
    /// Margin on each side of a box, in the server's units: at scale 1 a width of 2 becomes 2.2.
    /// </summary>
    const float EdgePad = 0.1f;
    /// <summary>
    /// Reused by each search to save allocations, so at most 256 colliders are seen at once.
    /// Entries past the returned count are left over from earlier searches.
    /// </summary>
    static readonly Hit[] hits = new Hit[256];

    public static List<string> Input(Entity caster, JObject request)
    {
        var found = new List<string>();
        string origin = request.Read("OriginTarget", "");
        var from = origin == "" ? Entity.mainPlayer : NodeKeys.Find(origin);
        // A named origin that is not here gives an empty answer; it does not fall back to the main
        // player, as an empty name does.
        if (from == null) return found;
        float x = request.Read("X", 0f), y = request.Read("Y", 0f), width = request.Read("Width", 1f), height = request.Read("Height", 1f);
        AddTargets(found, x, y, width, height, from, caster);
        return found;
    }

    /// <summary>Adds the targets that the box touches, and on maps with geometry the box itself, so that the server can check it.</summary>
    public static void AddTargets(List<string> answer, float x, float y, float width, float height, Entity? origin, Entity? caster)
    {
        origin ??= Entity.mainPlayer;
        if (origin?.eGO.OrNull()?.Transform is not { } own) return;
        var offset = Scaled(origin, x, y);
        // A mirrored entity has a negative X scale. Turning the offset, 3 into -3, keeps the box
        // in front of it.
        if (own.Scale.X < 0) offset.X = -offset.X;
        var center = own.WorldPosition.AsVector2() + offset;
        var size = Scaled(origin, width, height);
        // Rounded before the margin is added, so the rounding can't swallow the margin.
        size = new Vector2(Num.Round(size.X), Num.Round(size.Y)) + 2 * Scaled(origin, EdgePad, EdgePad);
        Collect(answer, center, size, caster);
        // The answer then holds the names, the word hb, the origin's name and four numbers: x and
        // y from the feet, then half the width and height. The box is sent even when it touched
        // nobody.
        if (Entity.mapHasGeometry) answer.AddRange(["hb", origin.TargetString, .. GetServerBoxGeometry(origin, center, size)]);
    }

    /// <summary>The middle of a box, from an entity's feet, and half its size, both among the entities.</summary>
    static string[] GetServerBoxGeometry(Entity anchor, Vector2 center, Vector2 size)
    {
        var ground = Game.getEntityContainer().Transform;
        var middle = ground.ToLocal(center);
        var fromFeet = middle - anchor.GetFootprintLocalPosition().AsVector2();
        // Converting a corner and subtracting the middle applies the container's scale but cancels
        // its position. With a container of scale 2 at zero, center (4, 1) and size (2, 2), the
        // corner (5, 2) becomes (2.5, 1), the middle (2, 0.5), and half is (0.5, 0.5). Abs keeps
        // it positive if the container is mirrored.
        var half = Vector2.Abs(ground.ToLocal(center + size / 2) - middle);
        return [.. NodeKeys.Coordinates(fromFeet), .. NodeKeys.Coordinates(half)];
    }

    /// <summary>A distance of the server's data, in the world, where it grows with the entity.</summary>
    public static Vector2 Scaled(Entity entity, float x, float y) => new(entity.ScaleToEntity(x, true), entity.ScaleToEntity(y, false));

    /// <summary>Adds all entities whose footprint a box in the world touches.</summary>
    public static void Collect(List<string> into, Vector2 center, Vector2 size, Entity? caster)
    {
        ShowBox(center, size);
        int count = Colliders.Box(center, size, 0, hits, new(Layers.Mask("Entities")));
        // Stops at count because of the old entries behind it. Contains keeps an entity with
        // several touched colliders, or one already in the answer, from being listed twice.
        for (int i = 0; i < count; i++)
            if (ResolveFootprintTarget(hits[i].Collider, caster) is { } name && !into.Contains(name)) into.Add(name);
    }

    /// <summary>The entity of a footprint.</summary>
    static string? ResolveFootprintTarget(Collider part, Entity? caster)
    {
        // Other colliders of an entity may lie on the same layer, but the footprint alone decides.
        if (part.Object.Name != "FootprintRing") return null;
        // The caster is left out of its own box; with a null caster nobody is.
        return Entity.BodyOf(part.Transform) is { } body && body != caster?.eGO ? body.Name : null;
    }

    public static void ShowBox(Vector2 center, Vector2 size)
    {
        if (Combat.Instance is { showHitboxes: true }) PadZoneDebugDrawer.DrawRect(center - size / 2, center + size / 2, new(1, 0, 1), 3);
    }
}

/// <summary>The same at a given time of an animation.</summary>
static class NodeAnimationHitbox
{
    /// <summary>Other players' hitboxes only play their animation, or what is left of it if nobody has told that it began.</summary>
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        // The main player's own animation is queued by Input, so playing it here would start it
        // twice.
        if (caster.isMainPlayer || !caster.inSameFrame() || caster.animation.OrNull() is not { } control) return;
        string state = node.Need<string>("Animation");
        float time = node.Read("Time", 0f);
        // inputSent marks it as owing no answer, and IsPlayed looks for this mark.
        var pose = new HitboxRegisterAnimation(state, node.Read("Speed", 1f)) { inputSent = true };
        // Time 0 means that the animation is just beginning. A later time joins it midway, unless
        // it already plays or another animation is waiting.
        if (time == 0) control.PlayOnArrival(pose);
        else if (!IsPlayed(control, state) && control.queuedAnimations.Count == 0) control.Play(pose, time);
    }

    static bool IsPlayed(EntityAnimationControl control, string state) =>
        control.currentAnimation is HitboxRegisterAnimation { inputSent: true } hit && hit.animationState == state;

    /// <summary>Whether a node belongs to the present animation, which has struck, and not to one that comes with it.</summary>
    public static bool HasStruck(EntityAnimationControl control, string state, JObject node) => IsPlayed(control, state)
        && node.Parent?.Children<JObject>().Any(other => (string?)other["Name"] is "PlayerAnimation" or "SpellAnimation"
            && other.Read("Animation", "").Split(',', StringSplitOptions.TrimEntries).Contains(state)) != true;

    public static List<string> Input(Entity caster, JObject request)
    {
        // These checks throw because Later promises an answer that a missing figure or animation
        // could not give.
        if (caster.animation.OrNull() is not { } control) throw new InvalidOperationException("the caster has no figure");
        string state = request.Need<string>("Animation"), slot = request.Need<string>("slot"), context = request.Read("contextId", "");
        if (!control.hasAnimation(state)) throw new InvalidOperationException($"the caster's figure knows no \"{state}\"");
        // The box is stored before the animation is queued, so it is there when playing starts. A
        // state holds one box, and a new request replaces one still waiting.
        control.Cues.For(state).queuedBox = new(state, request.Need<float>("Time"))
        {
            X = request.Need<float>("X"), Y = request.Need<float>("Y"),
            Width = request.Need<float>("Width"), Height = request.Need<float>("Height"),
            Slot = slot, ContextId = context,
        };
        float speed = request.Read("Speed", 1f);
        control.queuedAnimations.Enqueue(new HitboxRegisterAnimation(state, speed) { Slot = slot, ContextId = context });
        return NodeKeys.Later;
    }
}

/// <summary>A dash over some distance.</summary>
static class NodeDash
{
    const int UsualTime = 400;

    /// <summary>The dash of another player.</summary>
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (caster.isMainPlayer || !caster.inSameFrame()) return;
        // The empty context and the final false belong to a dash that owes no answer; Input passes
        // the real slot and true.
        CombatMovement.BeginDash(caster, "0", "", node.Read("OffsetX", 0f), node.Read("Duration", UsualTime), false);
    }

    public static List<string> Input(Entity caster, JObject request)
    {
        string slot = request.Need<string>("slot"), context = request.Read("contextId", "");
        float distance = request.Need<float>("OffsetX");
        int duration = request.Read("Duration", UsualTime);
        // The dash itself runs from the handler. Its values were read above, so a bad request
        // fails now and not when the dash begins.
        CombatMovement.SetDashHandler(caster, request.Read("Animation", "None"),
            () => CombatMovement.BeginDash(caster, slot, context, distance, duration, true));
        return NodeKeys.Later;
    }
}

/// <summary>
/// A dash towards another entity, with OffsetX as the distance to it. Execute and Input share
/// StartDash, and sendGai tells whether an answer is owed.
/// </summary>
static class NodeDashToTarget
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        // The main player's dash usually starts through Input, so Execute leaves it out unless the
        // node is marked Async.
        if (caster.inSameFrame() && (!caster.isMainPlayer || node.Read("Async", false))) StartDash(caster, node, false);
    }

    public static List<string> Input(Entity caster, JObject request) => StartDash(caster, request, true);

    static List<string> StartDash(Entity caster, JObject node, bool sendGai)
    {
        int duration = node.Need<int>("Duration");
        string slot = sendGai ? node.Read("slot", "0") : "0", context = sendGai ? node.Read("contextId", "") : "";
        if (NodeKeys.Find(node.Need<string>("Target")) is not { } target) return NodeKeys.Cancelled;
        float distance = node.Read("OffsetX", 0f);
        bool isExact = node.Read("ExactStop", false), face = node.Read("Face", false);
        // Standing still is allowed when forceMovement is given as false, ExactStop is off and the
        // target is in range. As forceMovement defaults to true, a node without it dashes even
        // from close by.
        bool isNearEnough = !isExact && !node.Read("forceMovement", true) && Combat.isTargetInRange(caster, target, distance, 0.5f);
        // A caster that is near enough skips the dash, but the answer is still owed and is sent at
        // once. That is why Later is right on both ways.
        if (!isNearEnough)
        {
            CombatMovement.SetDashHandler(caster, node.Read("Animation", "None"),
                () => CombatMovement.BeginDashToTarget(caster, slot, context, target, distance, duration, face, isExact, sendGai));
        }
        else if (sendGai) CombatMovement.SendNodeInput(slot, context, "DashToTarget");
        return NodeKeys.Later;
    }
}
