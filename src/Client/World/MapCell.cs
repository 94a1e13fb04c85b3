using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>One screen of a map. When the player enters it, it creates everything that is shown there.</summary>
[ForArchives, Indispensable]
public sealed class MapCell : Component
{
    public enum bookEndOptions { Normal, NeverShow, AlwaysShow }

    const float LongestWait = 3, SettleTime = 0.2f;
    /// <summary>The distance between arriving players, in units of entities: as wide as a long name.</summary>
    const float Apart = 4;
    /// <summary>The distance in a crowd that leaves no more room.</summary>
    const float Closest = 0.5f;
    const float SamePlace = 0.1f;

    /// <summary>The name of the cell that was entered last.</summary>
    [field: PerVisit] public static string? CurrentCell { get; private set; }
    public static Signal OnChangeCellStart { get; } = new();
    public static Signal OnChangeCellEnd { get; } = new();
    /// <summary>Whether a cutscene is about to cover the cell.</summary>
    public static Func<bool> CutsceneIsComing { get; set; } = static () => false;
    /// <summary>Whether one covers it already, and still needs the loading picture.</summary>
    public static Func<bool> CutsceneLoads { get; set; } = static () => false;

    /// <summary>The area that the camera may show; searched among the children if the template does not set it.</summary>
    public BoxCollider? ConfinerCollider;
    /// <summary>Whether it uses <see cref="zoom"/> instead of showing as much as fits into the bounds.</summary>
    public bool OverrideZoom;
    public float zoom = 16;
    /// <summary>The scale of entities here, and their walking speed in units a second.</summary>
    public float entityScale = 1, entitySpeed = 12;
    /// <summary>The sound of footsteps on its ground.</summary>
    public string stepSound = "SFX_Step_Stone";
    public float cameraRotation;
    /// <summary>A pet that belongs to this cell.</summary>
    public SceneObject? petGO;
    public bookEndOptions bookEndOption;
    public Color blockerColor = Color.Black;

    MapSpawn[] SpawnPads = [];
    BGParallax? prlx;
    Bookends? bookends;
    /// <summary>How many groups of entities are still being created.</summary>
    int coming;

    public Transform? spawn { get; private set; }
    /// <summary>Where the player stood when he came.</summary>
    public Vector2 ArrivedAt { get; private set; }

    /// <summary>Whether all entities of this cell have been created and dressed.</summary>
    public bool IsEveryoneLoaded => coming == 0 && Area.currentArea is { } area
        && !area.allEntities.Exists(entity => entity.Frame == Object.Name && entity.avt.OrNull() is { isLoading: true });

    protected override void OnCreated() => prlx = Object.GetBelow<BGParallax>(true);

    public IEnumerable<string> PadNames => Pads().Select(static pad => pad.Object.Name);

    public Transform? GetSpawn(string? name) => Array.Find(Pads(), pad => pad.Object.Name == name)?.Transform;

    /// <summary>The pad of that name, or else the default one, or else any visible one.</summary>
    public Transform? ResolveSpawn(string? pad) => GetSpawn(pad) ?? GetSpawn(RespawnBind.DefaultPad) ?? FindOnScreenPad();

    Transform? FindOnScreenPad() => (Array.Find(Pads(), static pad => Util.isOnScreen(pad.Object)) ?? Pads().FirstOrDefault())?.Transform;

    MapSpawn[] Pads()
    {
        if (SpawnPads.Length > 0) return SpawnPads;
        var all = new List<MapSpawn>();
        Object.GetAllBelow(all, true);
        return SpawnPads = [.. all];
    }

    /// <summary>Switches the game to this cell, within one frame; its entities are created one by one in the following ones.</summary>
    public IEnumerator<Wait> InitAsync()
    {
        GameWindows.LeavePlace();
        OnChangeCellStart.Raise();
        if (Game.Instance is not { } game || Entity.mainPlayer is not { } player || Object.Name != player.Frame) yield break;
        CurrentCell = Object.Name;
        UILoader.Arrive();
        this.Hold(Area.Arriving);
        ApplySpeed(player);
        ClearLootDrops();
        TakeEntities(game);
        FrameCamera();
        Place(game, player);
        coming = 2;
        Run(SpawnMonstersInCellAsync());
        Run(SpawnEntitiesAsync(game));
        Run(HideLoaderUI());
        (game.mapCellScale, game.mapEntityScale) = (Transform.Scale.X, entityScale);
        if (Camera.Main is { } camera) camera.Transform.Angles = new(0, 0, cameraRotation);
        Area.Arrived();
    }

    void ApplySpeed(Player player)
    {
        EntityMovementUpdater.cellSpeed = Num.Round(entitySpeed * entityScale);
        Walk.CellWalkSpeed = entitySpeed;
        player.moveUpdater?.ApplyCellSpeed();
    }

    /// <summary>Moves the parent of all entities into the cell, so that they move with its ground.</summary>
    void TakeEntities(Game game)
    {
        game.ResetEntityContainer();
        if (game.EntitiesContainer?.Transform is not { } entities) return;
        entities.Scale = new(entityScale, entityScale, 1);
        if (prlx?.Ground is { } ground) entities.SetParent(ground.Transform);
        entities.WorldPosition = new(0, 0, 3);
        game.KillEntities();
    }

    static void ClearLootDrops()
    {
        while (Scenes.FindTagged("LootDrop") is { } drop) drop.DestroyNow();
    }

    void FrameCamera()
    {
        if (Camera.Main is not { } camera) return;
        ConfinerCollider = ConfinerCollider.OrNull() ?? Object.FindDeep(nameof(ConfinerCollider))?.Get<BoxCollider>() ?? prlx?.MakeBounds();
        bool isOwn = ConfinerCollider != null;
        var bounds = ConfinerCollider ?? Landmarks.Confiner?.Get<BoxCollider>();
        camera.Size = isOwn && !OverrideZoom ? bounds!.Bounds.Height / 2 : zoom;
        if (camera.Object.Get<CameraFollow>() is { } follow) follow.confiner = bounds;
        if (bounds == null) return;
        bookends ??= Object.Get<Bookends>() ?? Object.Add<Bookends>();
        bookends.Frame(bounds, bookEndOption, blockerColor);
    }

    void Place(Game game, Player player)
    {
        bool isPlaced = player.gotoPositionPending;
        player.gotoPositionPending = false;
        spawn = isPlaced ? null : GetSpawn(player.Pad) ?? FindOnScreenPad();
        if (!isPlaced && spawn == null) ChatLines.Warn($"Map cell spawn pad issue: {player.Name}'s pad ({player.Pad}) not found.");
        if (!player.eGO.IsAlive()) game.createPlayerGO(player);
        if (spawn != null) player.setMapCellPosition(spawn);
        else player.setLocalPosition(player.X, player.Y);
        player.LookIntoCell();
        if (Area.currentArea is not { HasKeptPlace: true }) StandApart(player);
        ArrivedAt = player.eGO?.Transform.WorldPosition.AsVector2() ?? default;
        Area.currentArea?.Newcomers.Clear();
        if (player.eGO.IsAlive() && player.petGO.IsAlive()) player.petGO.Transform.WorldPosition = player.eGO.Transform.WorldPosition;
        if (Camera.Main?.Object.Get<CameraFollow>() is { } follow) follow.DelayLerp();
    }

    /// <summary>If other players stand where the player arrives, he takes a free position beside them, and reports it.</summary>
    /// <remarks>
    /// Of players who arrive together, each still sees those before him where they arrived: he leaves them the places that they will take.
    /// </remarks>
    void StandApart(Player player)
    {
        if (player.eGO?.Transform is not { Parent: { } entities } body) return;
        var (others, before) = (new List<Vector2>(), 0);
        var wanted = new Vector2(body.WorldPosition.X, body.WorldPosition.Y);
        foreach (var other in Area.currentArea?.allEntities ?? [])
        {
            if (other == player || other.Frame != player.Frame || other.currentState == Entity.State.Dead) continue;
            // As in Put: who has no position yet appears on his pad.
            var at = other is Player { X: 0, Y: 0 } && ResolveSpawn(other.Pad) is { } pad
                ? pad.WorldPosition.AsVector2() : entities.ToWorld(new(other.X, other.Y));
            if (other is not Player || Vector2.Distance(at, wanted) > SamePlace) others.Add(at);
            else if (!Area.currentArea!.Newcomers.Contains(other)) before++;
        }
        // Side by side, so that nobody hides another, and away from the exits at the edges.
        var middle = wanted with { X = ConfinerCollider.OrNull()?.Bounds.Center.X ?? wanted.X };
        var place = wanted;
        if (before > 0 && FreeGround.CanStand(wanted, [], 0))
        {
            others.Add(wanted);                    // the first of them stays there
            before--;
        }
        for (float apart = Apart; before >= 0 && apart >= Closest;)
        {
            float distance = apart * entities.WorldScale.Y;
            if (!FreeGround.TryFind(wanted, middle, out place, others, distance)) return;
            if (FreeGround.CanStand(place, others, distance))
            {
                others.Add(place);
                before--;
            }
            else apart /= 2;
        }
        if (place == wanted) return;
        var here = entities.ToLocal(place);
        var own = body.Object.Get<ClientMovementController>();
        own?.IsPlaced();
        player.storePosition(here.X, here.Y);
        player.setLocalPosition(here.X, here.Y);
        Run(TellPlace(own));
    }

    /// <summary>In the next frame, because the server ignores positions before the arrival.</summary>
    static IEnumerator<Wait> TellPlace(ClientMovementController? own)
    {
        yield return Wait.NextFrame;
        own.OrNull()?.ReportPlace();
    }

    IEnumerator<Wait> SpawnMonstersInCellAsync()
    {
        yield return Wait.NextFrame;               // one frame for the player's own figure
        foreach (var monster in Area.currentArea?.GetMonstersInFrame(Object.Name) ?? [])
        {
            if (Entity.mainPlayer?.Frame != Object.Name) yield break;
            monster.spawnMonster();
            yield return Wait.NextFrame;
        }
        coming--;
    }

    IEnumerator<Wait> SpawnEntitiesAsync(Game game)
    {
        foreach (var player in Entity.GetPlayersInCell(Object.Name))
        {
            if (Area.currentArea is not { } area) yield break;
            if (!player.isMainPlayer && !area.allEntities.Contains(player)) player.DestroyGameObject();
            // He may have left the cell while others were created.
            else if (player.Frame == Object.Name && !player.isMainPlayer && !player.eGO.IsAlive())
            {
                game.createPlayerGO(player);
                Put(player);
            }
            player.setActive(true);
            yield return Wait.NextFrame;
        }
        coming--;
        if (petGO.IsAlive() && spawn != null) petGO.Transform.WorldPosition = spawn.WorldPosition with { Z = 0 };
    }

    /// <summary>Puts another player at the position that the server has, or on the pad where he appeared.</summary>
    public void Put(Player player)
    {
        if (player is not { X: 0, Y: 0 }) player.setLocalPosition(player.X, player.Y);
        else if (ResolveSpawn(player.Pad) is { } pad)
        {
            player.setMapCellPosition(pad);
            player.LookIntoCell();
        }
        else Log.Error($"[CELLMOVE] no pad to place '{player.Name}' in '{player.Frame}' (pad '{player.Pad}')");
    }

    IEnumerator<Wait> HideLoaderUI()
    {
        if (UIManager.IsShown("Loader"))
            for (float until = Clock.Unscaled + LongestWait; (!IsEveryoneLoaded || CutsceneIsComing()) && Clock.Unscaled < until;)
                yield return Wait.NextFrame;
        if (Object.GetAbove<Area>() != Area.currentArea) yield break;           // the loading screen belongs to the next map already
        // A question, such as a summons, stays open.
        if (UIManager.IsShown("Loader") && !CutsceneLoads()) UIManager.Exit();
        this.Hold(Held.Nothing);
        yield return Wait.Seconds(SettleTime);
        AudioManager.ReleaseUnclaimed();
        OnChangeCellEnd.Raise();
    }

    protected override void OnDisabled()
    {
        if (Area.currentArea is not { } area || area.Cells.GetValueOrDefault(Object.Name) != this || Game.Instance is not { } game) return;
        game.ResetEntityContainer();
        area.exitCell(false);
    }
}
