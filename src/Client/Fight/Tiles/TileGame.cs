using System.Numerics;
using Everglow.Audio;
using Everglow.Entities;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>An attack that a player can step out of: tiles on the ground fill, and the server is told whether he stood on them. It ends
/// when the monster can no longer fight, or the player leaves the cell.</summary>
public abstract class TileGame : Component
{
    protected readonly List<SingleTileCollider> tiles = [];
    readonly List<SceneObject> made = [];
    string? vfx, duringAnimation, finishAnimation, impactSound, delayedAnimation;
    float delayedTime;

    protected string MonsterString { get; private set; } = "";
    protected Monster? Owner => Area.currentArea?.GetMonsterByTargetString(MonsterString);
    protected static Vector3 PlayerPlace => Entity.mainPlayer?.eGO.OrNull()?.Transform.Position ?? default;
    protected Vector3 OwnerPlace => Owner?.eGO.OrNull()?.Transform.Position ?? PlayerPlace;

    /// <summary>Begins the attack, if its monster is in this cell.</summary>
    public static void Begin<T>(string monster, JObject request) where T : TileGame, new()
    {
        if (Area.currentArea?.GetMonsterByTargetString(monster) is not { } owner) return;
        if (Entity.mainPlayer == null || !owner.inSameFrame()) return;
        var game = new SceneObject(typeof(T).Name, Game.getEntityContainer().Transform).Add<T>();
        game.MonsterString = monster;
        game.vfx = (string?)request["VFX"];
        game.duringAnimation = (string?)request["DuringAnimation"];
        game.finishAnimation = (string?)request["FinishAnimation"];
        game.impactSound = (string?)request["ImpactSound"];
        game.delayedAnimation = (string?)request["DelayedAnimation"];
        game.delayedTime = request.Read("DelayedAnimationTime", 0f);
        if (game.CastsAtOnce) NodePlayerAnimation.PlayStage(owner, request.Read("CastAnimation", "Castcharge"));
        try { game.Start(owner, request); }
        catch
        {
            game.Remove();
            throw;
        }
    }

    protected virtual bool CastsAtOnce => true;
    protected abstract void Start(Monster owner, JObject request);

    protected override void OnEnabled() => Hear(Area.changingMaps, Remove);

    protected sealed override void OnUpdate()
    {
        if (Owner is { CanFight: true }) Progress();
        else Remove();
    }

    /// <summary>What it does in each frame.</summary>
    protected virtual void Progress() { }

    /// <summary>Ends it without an answer to the server.</summary>
    protected void Remove() => Object.Destroy();

    protected override void OnDestroyed()
    {
        foreach (var it in made) it.OrNull()?.Destroy();
    }

    /// <summary>Puts a tile on the ground.</summary>
    /// <param name="scale">Its size, relative to the entities of the cell.</param>
    protected SingleTileCollider? Put(string template, Vector3 at, Vector2 scale, Transform? parent = null)
    {
        if (Templates.Make("Prefab/Tile Prefabs/" + template, parent ?? Game.getEntityContainer().Transform) is not { } it) return null;
        made.Add(it);
        it.Transform.Position = at;
        it.Transform.Scale = new(scale, 1);
        if (it.GetBelow<SingleTileCollider>() is not { } tile) return null;
        tiles.Add(tile);
        return tile;
    }

    /// <summary>The size at which an entity is drawn, whichever way it faces.</summary>
    protected static Vector2 SizeOf(Entity? reference, JObject request)
    {
        float scale = MathF.Abs(reference?.eGO.OrNull()?.Transform.Scale.X ?? 1);
        return scale * new Vector2(request.Need<float>("ScaleX"), request.Need<float>("ScaleY"));
    }

    protected void PlayDuring() => NodePlayerAnimation.PlayStage(Owner, duringAnimation ?? "");

    protected void PlayImpactSound()
    {
        if (!string.IsNullOrEmpty(impactSound) && Entity.mainPlayer?.eGO.OrNull() is { } ear)
            AudioManager.PlayPanned(ear.Transform, ear.Transform, SFXType.Me, impactSound);
    }

    /// <summary>Plays the monster's attack, and ends.</summary>
    protected void EndGame(IEnumerable<Vector3> places)
    {
        foreach (var at in places)
            if (!string.IsNullOrEmpty(vfx)) NodeParticle.SpawnMonsterParticleAt(Owner, vfx, at, 1.5f);
        NodePlayerAnimation.PlayStage(Owner, string.IsNullOrEmpty(finishAnimation) ? "Custom" : finishAnimation);
        if (!string.IsNullOrEmpty(delayedAnimation) && delayedTime > 0)
            Combat.Instance?.Run(PlayDelayedAnimation(MonsterString, delayedAnimation, delayedTime));
        Remove();
    }

    static IEnumerator<Wait> PlayDelayedAnimation(string monster, string state, float seconds)
    {
        yield return Wait.Seconds(seconds);
        NodePlayerAnimation.PlayStage(Area.currentArea?.GetMonsterByTargetString(monster), state);
    }

    protected void Report(string node, bool escaped) => Tellum.Instance?.sendRequest(new RequestMonHit(MonsterString, node, escaped));
    protected void ReportHits(string node, int hits) => Tellum.Instance?.sendRequest(new RequestMonHit(MonsterString, node, hits));

    protected static float Between(float min, float max) => min + (float)Game.seed.NextDouble() * (max - min);
}
