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
    const float EdgePad = 0.1f;
    static readonly Hit[] hits = new Hit[256];

    public static List<string> Input(Entity caster, JObject request)
    {
        var found = new List<string>();
        string origin = request.Read("OriginTarget", "");
        var from = origin == "" ? Entity.mainPlayer : NodeKeys.Find(origin);
        if (from != null) AddTargets(found, request.Read("X", 0f), request.Read("Y", 0f), request.Read("Width", 1f), request.Read("Height", 1f), from, caster);
        return found;
    }

    /// <summary>Adds the targets that the box touches, and on maps with geometry the box itself, so that the server can check it.</summary>
    public static void AddTargets(List<string> answer, float x, float y, float width, float height, Entity? origin, Entity? caster)
    {
        origin ??= Entity.mainPlayer;
        if (origin?.eGO.OrNull() is not { } own) return;
        float side = own.Transform.Scale.X < 0 ? -1 : 1;
        var center = new Vector2(own.Transform.WorldPosition.X + side * origin.ScaleToEntity(x, true), own.Transform.WorldPosition.Y + origin.ScaleToEntity(y, false));
        var size = new Vector2(Num.Round(origin.ScaleToEntity(width, true)) + 2 * origin.ScaleToEntity(EdgePad, true), Num.Round(origin.ScaleToEntity(height, false)) + 2 * origin.ScaleToEntity(EdgePad, false));
        Collect(answer, center, size, caster);
        if (Combat.Instance is not { mapHasGeometry: true }) return;
        var holder = Game.getEntityContainer().Transform;
        var feet = origin.GetFootprintLocalPosition();
        var (middle, corner) = (holder.ToLocal(center), holder.ToLocal(center + size / 2));
        answer.AddRange(["hb", origin.TargetString, NodeKeys.Text(middle.X - feet.X), NodeKeys.Text(middle.Y - feet.Y), NodeKeys.Text(MathF.Abs(corner.X - middle.X)), NodeKeys.Text(MathF.Abs(corner.Y - middle.Y))]);
    }

    /// <summary>Adds all entities whose footprint a box in the world touches.</summary>
    public static void Collect(List<string> into, Vector2 center, Vector2 size, Entity? caster)
    {
        ShowBox(center, size);
        int count = Colliders.Box(center, size, 0, hits, new(Layers.Mask("Entities")));
        for (int i = 0; i < count; i++)
            if (ResolveFootprintTarget(hits[i].Collider, caster) is { } name && !into.Contains(name)) into.Add(name);
    }

    /// <summary>The entity of a footprint.</summary>
    static string? ResolveFootprintTarget(Collider part, Entity? caster)
    {
        if (part.Object.Name != "FootprintRing") return null;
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
    /// <summary>Other players' hitboxes only play their animation.</summary>
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.isMainPlayer && caster.inSameFrame()) caster.animation.OrNull()?.Play(new HitboxRegisterAnimation(node.Need<string>("Animation"), node.Read("Speed", 1f)) { inputSent = true });
    }

    public static List<string> Input(Entity caster, JObject request)
    {
        if (caster.animation.OrNull() is not { } control) throw new InvalidOperationException("the caster has no figure");
        string state = request.Need<string>("Animation"), slot = request.Need<string>("slot"), context = request.Read("contextId", "");
        if (!control.hasAnimation(state)) throw new InvalidOperationException($"the caster's figure knows no \"{state}\"");
        control.Cues.For(state).Box = new(state, request.Need<float>("Time"))
        {
            X = request.Need<float>("X"), Y = request.Need<float>("Y"), Width = request.Need<float>("Width"), Height = request.Need<float>("Height"), Slot = slot, ContextId = context,
        };
        control.queuedAnimations.Enqueue(new HitboxRegisterAnimation(state, request.Read("Speed", 1f)) { Slot = slot, ContextId = context });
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
        if (!caster.isMainPlayer && caster.inSameFrame()) CombatMovement.BeginDash(caster, "0", "", node.Read("OffsetX", 0f), node.Read("Duration", UsualTime), false);
    }

    public static List<string> Input(Entity caster, JObject request)
    {
        var (slot, context, way, time) = (request.Need<string>("slot"), request.Read("contextId", ""), request.Need<float>("OffsetX"), request.Read("Duration", UsualTime));
        CombatMovement.WhenPlayed(caster, request.Read("Animation", "None"), () => CombatMovement.BeginDash(caster, slot, context, way, time, true));
        return NodeKeys.Later;
    }
}

static class NodeDashToTarget
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (caster.inSameFrame() && (!caster.isMainPlayer || node.Read("Async", false))) StartDash(caster, node, false);
    }

    public static List<string> Input(Entity caster, JObject request) => StartDash(caster, request, true);

    static List<string> StartDash(Entity caster, JObject node, bool sendGai)
    {
        var (time, slot, context) = (node.Need<int>("Duration"), sendGai ? node.Read("slot", "0") : "0", sendGai ? node.Read("contextId", "") : "");
        if (NodeKeys.Find(node.Need<string>("Target")) is not { } target) return NodeKeys.Cancelled;
        var (way, exact, face) = (node.Read("OffsetX", 0f), node.Read("ExactStop", false), node.Read("Face", false));
        if (!exact && !node.Read("forceMovement", true) && Combat.isTargetInRange(caster, target, way, 0.5f))
        {
            if (sendGai) CombatMovement.SendNodeInput(slot, context, "DashToTarget");
            return NodeKeys.Later;
        }
        CombatMovement.WhenPlayed(caster, node.Read("Animation", "None"), () => CombatMovement.BeginDashToTarget(caster, slot, context, target, way, time, face, exact, sendGai));
        return NodeKeys.Later;
    }
}
