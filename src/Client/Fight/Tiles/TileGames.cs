using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>One tile under the player.</summary>
public sealed class SingleTile : TileGame
{
    protected override void Start(Monster owner, JObject request)
    {
        var (template, fill) = request.Need<string>("Shape") switch
        {
            "Rectangle" => ("RectTile", TileFillType.Rectangle),
            "VerticalRectangle" => ("VertRectTile", TileFillType.VerticalRectangle),
            _ => ("CircleTile", TileFillType.Circle),
        };
        if (Put(template, PlayerPlace, SizeOf(Entity.mainPlayer, request)) is not { } tile) return;
        tile.OnCompleted.Add(() =>
        {
            Report("HitTiles", !tile.Touching);
            EndGame([tile.Transform.Position]);
        });
        tile.StartFill(request.Need<float>("Speed"), fill);
    }
}

/// <summary>Nine tiles on and around the player.</summary>
public sealed class ClusterTile : TileGame
{
    const int Around = 8, MostInQuadrant = 2;

    readonly int[] quadrants = new int[4];

    protected override void Start(Monster owner, JObject request)
    {
        float seconds = request.Need<float>("Speed");
        var size = SizeOf(owner, request);
        var center = PlayerPlace.AsVector2();
        var given = request["ClusterOffsets"] as JArray;
        float width = owner.GetFootprintWidth(), height = owner.GetFootprintHeight();
        for (int i = 0; i <= Around; i++)
        {
            var offset = i == Around ? default
                : given?.Count >= 2 * Around ? new(given[2 * i].Value<float>(), given[2 * i + 1].Value<float>())
                : FixToAvailQuadrant(new(Between(-width, width), Between(-height, height)));
            var tile = Put("CircleTile", new(center + offset, 0), size);
            tile?.OnCompleted.Add(CheckForTouching);
            tile?.StartFill(seconds, TileFillType.Circle);
        }
        PlayDuring();
    }

    /// <summary>No more than two in a quarter, as long as another one is free.</summary>
    Vector2 FixToAvailQuadrant(Vector2 offset)
    {
        int quadrant = (offset.Y > 0 ? 0 : 2) + (offset.X < 0 ? 0 : 1);
        if (quadrants[quadrant] == MostInQuadrant) return Vector2.Abs(offset);
        quadrants[quadrant]++;
        return offset;
    }

    void CheckForTouching()
    {
        // All are full at the same time; the first one reports for all.
        foreach (var tile in tiles) tile.OnCompleted.Remove(CheckForTouching);
        PlayImpactSound();
        ReportHits("TileCluster", tiles.Count(static tile => tile.Touching));
        EndGame(tiles.Select(static tile => tile.Transform.Position));
    }
}

/// <summary>Three rings that spread from the monster. Each one hits only players between its edges.</summary>
public sealed class WaveTile : TileGame
{
    float seconds;
    int finished;

    protected override void Start(Monster owner, JObject request)
    {
        seconds = request.Need<float>("Speed");
        float first = 1.8f * MathF.Abs(owner.eGO.OrNull()?.Transform.Scale.X ?? 1);
        for (int i = 0; i < 3; i++)
        {
            float size = first + 3.8f * i;
            if (Put("WaveTile", OwnerPlace, new(size)) is not { } ring) continue;
            if (ring.Object.Get<SortingGroup>() is { } order) order.Order -= i;
            ring.OnHalfCompleted.Add(HalfCompleted);
            ring.OnCompleted.Add(CheckForTouching);
            if (i > 0 && ring.MaskGO != null) ring.MaskGO.IsActive = true;
        }
        if (tiles.Count == 3) tiles[0].StartFill(seconds, TileFillType.Circle);
        else Remove();
    }

    /// <summary>The next ring begins.</summary>
    void HalfCompleted()
    {
        if (tiles.FindIndex(static ring => !ring.HalfFinished) is > 0 and var next) tiles[next].StartFill(seconds, TileFillType.Circle);
    }

    void CheckForTouching()
    {
        PlayImpactSound();
        if (tiles[finished].Touching && !tiles.Take(finished).Any(static ring => ring.Touching)) ReportHits("TileWave", 1);
        if (finished == 2)
        {
            EndGame([]);
            return;
        }
        if (finished == 0) PlayDuring();
        var inner = tiles[finished++];
        var outer = tiles[finished];
        outer.CreateCutout(inner.Transform.Scale.X / outer.Transform.Scale.X);
        if (outer.MaskGO != null) outer.MaskGO.IsActive = false;
    }
}

/// <summary>Everything is hit except one safe place.</summary>
public sealed class SafeTile : TileGame
{
    static readonly Color Safe = new(0, 1, 0);

    protected override void Start(Monster owner, JObject request)
    {
        float seconds = request.Need<float>("Speed");
        var size = SizeOf(owner, request);
        if (Put("SquareTile", default, new(10, 15)) is { } dark)
        {
            dark.Transform.Angles = new(0, 0, 90);
            dark.StartFill(1, TileFillType.Rectangle);
        }
        if (Put("CircleTile", OwnerPlace + new Vector3(SafeOffset(owner, request), 0), size) is not { } safe) return;
        safe.SetColor(Safe);
        safe.OnCompleted.Add(() =>
        {
            PlayImpactSound();
            if (!safe.Touching) ReportHits("TileSafe", 1);
            EndGame(safe.Touching ? [] : [PlayerPlace]);
        });
        safe.StartFill(seconds, TileFillType.Circle);
        Run(PlayDelayedDuringAnimation());
    }

    /// <summary>From the monster; at random if the server does not say it.</summary>
    static Vector2 SafeOffset(Monster owner, JObject request)
    {
        if (request["SafeOffsetX"] != null && request["SafeOffsetY"] != null)
            return new(request.Need<float>("SafeOffsetX"), request.Need<float>("SafeOffsetY"));
        float width = owner.GetFootprintWidth(), height = owner.GetFootprintHeight();
        return new(Between(-2.5f * width, 0), Between(-height, height));
    }

    IEnumerator<Wait> PlayDelayedDuringAnimation()
    {
        yield return Wait.Seconds(1);
        PlayDuring();
    }
}

/// <summary>A tile that follows the player, or a line from the monster to him, until it is half full.</summary>
public sealed class TrackTile : TileGame
{
    bool fromMonster;

    protected override void Start(Monster owner, JObject request)
    {
        string shape = request.Need<string>("Shape");
        float seconds = request.Need<float>("Speed");
        var size = SizeOf(owner, request);
        fromMonster = request.Need<string>("Track") != "Center";
        var (template, fill) = shape switch
        {
            "Circle" => ("CircleTile", TileFillType.Circle),
            "VerticalRectangle" => ("VertRectTile", TileFillType.VerticalRectangle),
            "Rectangle" or "Cross" => ("RectTile", TileFillType.Rectangle),
            _ => throw new FormatException($"no track has the shape \"{shape}\""),
        };
        Put(template, PlayerPlace, fromMonster ? Vector2.One : size);
        if (shape == "Cross")
        {
            Put("VertRectTile", PlayerPlace, size);
            NodePlayerAnimation.PlayStage(owner, "Custom2");
        }
        for (int i = 0; i < tiles.Count; i++)
        {
            tiles[i].OnCompleted.Add(OnCompleted);
            tiles[i].StartFill(seconds, i == 0 ? fill : TileFillType.VerticalRectangle);
        }
        Progress();
    }

    protected override void Progress()
    {
        if (tiles.Count == 0 || tiles[0].HalfFinished) return;
        if (fromMonster) TrackSides();
        else foreach (var tile in tiles) tile.Transform.Position = PlayerPlace;
    }

    void TrackSides()
    {
        Vector3 from = OwnerPlace, to = PlayerPlace;
        var line = tiles[0];
        float angle = MathF.Atan2(to.Y - from.Y, to.X - from.X), length = line.InnerGO?.Get<SpriteRenderer>()?.Sprite?.Size.X ?? 0;
        line.Transform.Angles = new(0, 0, angle / Num.Radians);
        line.Transform.Position = from + new Vector3(MathF.Cos(angle), MathF.Sin(angle), 0) * (length / 2);
    }

    void OnCompleted()
    {
        foreach (var tile in tiles) tile.OnCompleted.Remove(OnCompleted);
        if (tiles.Exists(static tile => tile.Touching)) ReportHits("TileTrack", 1);
        EndGame([tiles[0].Transform.Position]);
    }
}

/// <summary>The monster runs about, and hits players that it runs into.</summary>
public sealed class MoveTile : TileGame
{
    readonly Queue<Vector3> way = new();
    string cast = "";
    float speed;

    protected override bool CastsAtOnce => false;

    protected override void Start(Monster owner, JObject request)
    {
        speed = request.Need<float>("Speed");
        cast = request.Read("CastAnimation", "Castcharge");
        if (owner.eGO.OrNull() is not { } own || Put("RectTile", new(1.25f, 0.24f, 0), new(0.15f, 0.28f), own.Transform) is not { } reach)
        {
            Remove();
            return;
        }
        reach.Hide();
        reach.OnEnter.Add(OnTouch);
        reach.OnExit.Add(OnTouch);
        var at = OwnerPlace;
        foreach (float aside in new[] { -13, 13 }) way.Enqueue(FreeGround.Nearest(at + new Vector3(aside, -5, 0), []));
        way.Enqueue(at);
    }

    void OnTouch() => ReportHits("TileMove", 1);

    protected override void Progress()
    {
        if (Owner?.walk is { isWalking: true }) return;
        if (Owner?.walk is { } legs && way.TryDequeue(out var next))
        {
            if (way.Count == 2) NodePlayerAnimation.PlayStage(Owner, cast);
            legs.walkTo(next, speed, true);
            return;
        }
        EndGame([]);
    }
}
