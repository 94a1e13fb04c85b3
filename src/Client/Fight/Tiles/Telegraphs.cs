using System.Numerics;
using Everglow.Entities;

namespace Everglow.Fight;

/// <summary>An effect of a monster that ends when the monster no longer fights, or the player leaves the cell.</summary>
public abstract class MonsterShow : Component
{
    [CodeOnly] public Entity? caster;
    string? frame;

    protected override void OnStart() => frame = caster?.Frame;

    protected bool IsOver =>
        caster is not { CanFight: true } or Monster { currentState: not Entity.State.Combat } || !caster.eGO.IsAlive()
            || Entity.mainPlayer?.Frame != frame;
}

/// <summary>Flies in a straight line as far as the server says.</summary>
public sealed class MonsterBolt : MonsterShow
{
    [PerVisit] static readonly Dictionary<int, SceneObject> live = [];

    int id;
    Vector2 direction;
    float speed, range, travelled;

    /// <summary>Launches it.</summary>
    public static void Begin(SceneObject it, Entity caster, int id, Vector2 direction, float speed, float range)
    {
        var bolt = it.Add<MonsterBolt>();
        bolt.caster = caster;
        bolt.id = id;
        bolt.direction = direction;
        bolt.speed = speed;
        bolt.range = range;
        live[id] = it;
    }

    /// <summary>The projectile has hit something.</summary>
    public static void End(int id)
    {
        if (live.Remove(id, out var bolt)) bolt.OrNull()?.Destroy();
    }

    protected override void OnUpdate()
    {
        float step = MathF.Min(speed * Clock.Delta, range - travelled);
        Transform.Position += new Vector3(direction * step, 0);
        travelled += step;
        if (IsOver || travelled >= range) Object.Destroy();
    }

    protected override void OnDestroyed()
    {
        if (live.GetValueOrDefault(id) == Object) live.Remove(id);
    }
}

/// <summary>A bar from a monster to its target, which follows the target for a while and then holds still until the attack.</summary>
public sealed class AimBar : MonsterShow
{
    [CodeOnly] public Entity? target;
    [CodeOnly] public PlaceholderTile? tile;
    [CodeOnly] public float length, width, duration;
    /// <summary>Seconds after which it no longer follows the target.</summary>
    [CodeOnly] public float lockAt;
    float start;

    protected override void OnStart()
    {
        base.OnStart();
        start = Clock.Now;
    }

    protected override void OnUpdate()
    {
        float elapsed = Clock.Now - start;
        if (IsOver || elapsed >= duration || !target!.eGO.IsAlive()) Object.Destroy();
        else if (elapsed < lockAt) Aim();
    }

    /// <summary>Also called when the bar is made, because it is drawn before its first update.</summary>
    internal void Aim()
    {
        Vector3 from = caster!.GetFootprintLocalPosition(), to = target!.GetFootprintLocalPosition();
        Transform.Position = from;
        Transform.Angles = new(0, 0, MathF.Atan2(to.Y - from.Y, to.X - from.X) / Num.Radians);
        tile!.Resize(MathF.Max(length > 0 ? length : Vector3.Distance(from, to), 0.1f), width);
    }
}

/// <summary>Plays a monster's attack after its delay.</summary>
public sealed class AimFinish : MonsterShow
{
    [CodeOnly] public string anim = "";
    [CodeOnly] public float duration;
    float at;

    protected override void OnStart()
    {
        base.OnStart();
        at = Clock.Now + duration;
    }

    protected override void OnUpdate()
    {
        if (!IsOver && Clock.Now < at) return;
        if (!IsOver) NodePlayerAnimation.PlayStage(caster, anim);
        Object.Destroy();
    }
}

/// <summary>Circles on the ground that burst together.</summary>
public sealed class GroundBurst : MonsterShow
{
    [PerVisit] static readonly Dictionary<int, GroundBurst> live = [];

    [CodeOnly] public int id;
    [CodeOnly] public string vfx = "", finishAnimation = "";
    readonly List<Vector3> spots = [];

    public void Put(Vector3 at, Vector2 scale, float seconds)
    {
        live[id] = this;
        if (Templates.Make("Prefab/Tile Prefabs/CircleTile", Transform) is not { } circle) return;
        circle.Transform.Position = at;
        circle.Transform.Scale = new(scale, 1);
        circle.GetBelow<SingleTileCollider>()?.StartFill(seconds, TileFillType.Circle);
        spots.Add(at);
    }

    /// <summary>Lets them burst.</summary>
    public static void End(int id)
    {
        if (!live.Remove(id, out var burst) || !burst.IsAlive()) return;
        foreach (var at in burst.spots)
            if (burst.vfx != "") NodeParticle.SpawnMonsterParticleAt(burst.caster, burst.vfx, at, 1.5f);
        NodePlayerAnimation.PlayStage(burst.caster, burst.finishAnimation);
        burst.Object.Destroy();
    }

    protected override void OnUpdate()
    {
        if (IsOver) Object.Destroy();
    }

    protected override void OnDestroyed()
    {
        if (live.GetValueOrDefault(id) == this) live.Remove(id);
    }
}
