/*
 * Draws debug lines for map exits and entity footprints while showHitboxes is on, and puts a label
 * with the number of pending damage tickets at each drawn entity. PadZoneDebugDrawer draws its
 * rectangles anew every update, but asks for a DamageTickets label only once per entity,
 * remembered in counted. The label destroys itself when the switch goes off or its entity dies or
 * leaves the frame. It then raises Gone, so that the drawer forgets the entity and can label it
 * again later.
 */
using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.World;
using Debug = Everglow.Engine.Graphics.Debug;

namespace Everglow.Fight;

/// <summary>Shows developers footprints, exits and ranges.</summary>
public sealed class PadZoneDebugDrawer : Component
{
    const float Around = 3;
    static readonly Color Pad = new(0, 1, 1), Zone = new(0, 0.6f, 0.6f);
    static readonly Color Own = new(0, 1, 0), Foe = new(1, 0, 0), Others = new(1, 0.92156863f, 0.015686275f);

    readonly HashSet<Entity> counted = [];

    protected override void OnUpdate()
    {
        if (Combat.Instance is not { showHitboxes: true } || Area.currentArea is not { CurrentCell: { } cell } area) return;
        Draw<MapChangeArea>(cell.Object);
        Draw<MapGoToCell>(cell.Object);
        foreach (var entity in area.allEntities)
            if (entity.inSameFrame() && entity.eGO.IsAlive()) DrawFeet(entity);
    }

    static void Draw<T>(SceneObject below) where T : Component
    {
        var pads = new List<T>();
        below.GetAllBelow(pads);
        foreach (var pad in pads)
        {
            if (pad.Object.Get<Collider>()?.Bounds is not { } area) continue;
            DrawRect(area.Min, area.Max, Pad);
            // Grows the pad by Around on each side: a pad from (0, 0) to (2, 1) gets a zone from
            // (-3, -3) to (5, 4).
            DrawRect(area.Min - new Vector2(Around), area.Max + new Vector2(Around), Zone);
        }
    }

    void DrawFeet(Entity entity)
    {
        // Add returns false for an entity that is already in the set, which keeps this from making
        // a label in every update.
        if (counted.Add(entity)) CountTickets(entity);
        var color = entity.isMainPlayer ? Own : entity.isHostile ? Foe : Others;
        var half = new Vector2(entity.GetFootprintWidth(), entity.GetFootprintHeight()) / 2;
        DrawBox(entity.GetFootprintLocalPosition().AsVector2(), half, color);
        // The white box is the server's position for the same entity, so a gap between it and the
        // coloured one shows how far the two sides differ.
        if (ServerHitboxRegistry.Get(entity.TargetString) is not { } told) return;
        DrawBox(new(told.x, told.y), new(told.halfW, told.halfH), Color.White);
    }

    void CountTickets(Entity entity)
    {
        if (Templates.Make("UI/Dev/DamageTickets", Scenes.Find("SafeArea/Names")?.Transform)?.Get<DamageTickets>() is not { } label) return;
        label.entity = entity;
        label.Gone.Add(() => counted.Remove(entity));
    }

    /// <summary>A box among the entities.</summary>
    static void DrawBox(Vector2 center, Vector2 half, Color color)
    {
        var ground = Game.getEntityContainer().Transform;
        // Positions are local to the entity container, so both corners are converted to world
        // space; a box without width or height is skipped.
        if (half.X > 0 && half.Y > 0) DrawRect(ground.ToWorld(center - half), ground.ToWorld(center + half), color);
    }

    public static void DrawRect(Vector2 min, Vector2 max, Color color, float seconds = 0)
    {
        Debug.Line(new(min.X, max.Y), max, color, seconds);
        Debug.Line(max, new(max.X, min.Y), color, seconds);
        Debug.Line(new(max.X, min.Y), min, color, seconds);
        Debug.Line(min, new(min.X, max.Y), color, seconds);
    }
}

/// <summary>Shows at an entity's feet how many hits are still to be shown.</summary>
public sealed class DamageTickets : Component
{
    [Required] public TextLabel? txt;
    [CodeOnly] public Entity? entity;
    /// <summary>
    /// Starts at -1, which no count of 0 or more equals, so that the first pass writes the text
    /// even for 0.
    /// </summary>
    int shown = -1;

    public Signal Gone { get; } = new();

    protected override void OnLateUpdate()
    {
        if (Combat.Instance is not { showHitboxes: true } || entity is not { eGO: { IsDead: false } own } || !entity.inSameFrame())
        {
            Object.Destroy();
            return;
        }
        Transform.WorldPosition = own.Transform.WorldPosition;
        if (shown == entity.damageTickets) return;
        shown = entity.damageTickets;
        txt!.Text = shown.ToString();
    }

    protected override void OnDestroyed() => Gone.Raise();
}
