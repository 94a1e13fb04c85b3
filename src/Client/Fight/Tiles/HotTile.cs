using System.Numerics;
using Everglow.Entities;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Ground that keeps doing damage, as long as its monster can fight: the server is told when the player steps onto it and off it.
/// </summary>
public sealed class HotTile : Component
{
    string CasterString = "";
    JObject node = [];
    SingleTileCollider? tile;
    SceneObject? effect;
    float filledAt, endsAt;
    bool timePassed;

    Entity? Owner => NodeKeys.Find(CasterString);

    public static void Begin(Entity caster, JObject node)
    {
        if (caster.eGO.OrNull() is not { } own) return;
        var hot = new SceneObject("HotTile", Game.getEntityContainer().Transform).Add<HotTile>();
        float size = MathF.Abs(own.Transform.Scale.X), fill = node.Need<float>("Speed"), length = node.Need<int>("Duration") / 1000f;
        // Subtracts the age of the server's message, but at most a second, since the two clocks may differ.
        float age = Math.Clamp((DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() - node.Need<long>("Time")) / 1000f, 0, 1);
        float began = hot.Clock.Now - age;
        hot.CasterString = caster.TargetString;
        hot.node = node;
        hot.filledAt = began + fill;
        hot.endsAt = began + length;
        hot.Transform.Position = own.Transform.Position + new Vector3(node.Need<float>("PosX"), node.Need<float>("PosY"), 0);
        hot.Transform.Scale = new(size * node.Need<float>("ScaleX"), size * node.Need<float>("ScaleY"), 1);
        if (Templates.Make("Prefab/Tile Prefabs/RectTile", hot.Transform)?.GetBelow<SingleTileCollider>() is not { } tile) return;
        hot.tile = tile;
        tile.OnCompleted.Add(hot.OnCompleted);
        tile.StartFill(fill, TileFillType.Rectangle);
        hot.Play("DuringAnimation");
    }

    protected override void OnEnabled() => Hear(Area.changingMaps, Object.DestroyNow);

    void Play(string key) => NodePlayerAnimation.PlayStage(Owner, node.Read(key, ""));

    void OnCompleted()
    {
        tile!.OnEnter.Add(OnToggle);
        tile.OnExit.Add(OnToggle);
        if (tile.Touching) OnToggle();
        string vfx = node.Read("VFX", "");
        if (vfx != "") effect = NodeParticle.SpawnMonsterParticleAt(Owner, vfx, Transform.Position, endsAt - Clock.Now);
        Play("CompletedAnimation");
    }

    protected override void OnDestroyed() => effect.OrNull()?.Destroy();

    void OnToggle() => Tellum.Instance?.sendRequest(new RequestMonHit(CasterString, "HitStream", 1));

    protected override void OnUpdate()
    {
        if (Clock.Now >= endsAt || Owner is not { CanFight: true }) Object.Destroy();
        else if (!timePassed && tile is { Finished: true } && Clock.Now >= filledAt)
        {
            timePassed = true;
            Play("FinishAnimation");
        }
    }
}
