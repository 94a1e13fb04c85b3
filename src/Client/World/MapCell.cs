using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>One screen of a map. When the player comes to it, it sets up everything that is seen there.</summary>
public sealed class MapCell : Component
{
    public enum bookEndOptions { Normal, NeverShow, AlwaysShow }

    const float LongestWait = 3, SettleTime = 0.2f;
    /// <summary>How far from others people arrive, in the units that people are measured in.</summary>
    const float Apart = 3;

    /// <summary>The name of the cell that was set up last.</summary>
    [field: PerVisit] public static string? CurrentCell { get; private set; }
    public static Signal OnChangeCellStart { get; } = new();
    public static Signal OnChangeCellEnd { get; } = new();

    /// <summary>What the camera may show; found among the children where no template names it.</summary>
    public BoxCollider? ConfinerCollider;
    /// <summary>Shows <see cref="zoom"/> instead of as much as fits into the bounds.</summary>
    public bool OverrideZoom;
    public float zoom = 16;
    /// <summary>How large people are here, and how fast they walk, in units a second.</summary>
    public float entityScale = 1, entitySpeed = 12;
    /// <summary>How steps sound on its ground.</summary>
    public string stepSound = "SFX_Step_Stone";
    public float cameraRotation;
    /// <summary>A pet that lives here.</summary>
    public SceneObject? petGO;
    public bookEndOptions bookEndOption;
    public Color blockerColor = Color.Black;

    MapSpawn[] SpawnPads = [];
    BGParallax? prlx;
    Bookends? bookends;
    /// <summary>How many groups of people are still to come.</summary>
    int coming;

    public Transform? spawn { get; private set; }

    /// <summary>Whether everybody who belongs here stands here in their clothes.</summary>
    public bool IsPeopled => coming == 0 && Area.currentArea is { } area
        && !area.allEntities.Exists(entity => entity.Frame == Object.Name && entity.avt.OrNull() is { isLoading: true });

    protected override void OnCreated() => prlx = Object.GetBelow<BGParallax>(true);

    /// <summary>The place of that name.</summary>
    public Transform? GetSpawn(string? name) => Array.Find(Pads(), pad => pad.Object.Name == name)?.Transform;

    /// <summary>The place of that name, or else the usual one, or else one that can be seen.</summary>
    public Transform? ResolveSpawn(string? pad) => GetSpawn(pad) ?? GetSpawn(RespawnBind.DefaultPad) ?? FindOnScreenPad();

    Transform? FindOnScreenPad() => (Array.Find(Pads(), static pad => Util.isOnScreen(pad.Object)) ?? Pads().FirstOrDefault())?.Transform;

    MapSpawn[] Pads()
    {
        if (SpawnPads.Length > 0) return SpawnPads;
        var all = new List<MapSpawn>();
        Object.GetAllBelow(all, true);
        return SpawnPads = [.. all];
    }

    /// <summary>Makes the cell what the player sees. It ends in the frame in which it begins; people follow one by one.</summary>
    public IEnumerator<Wait> InitAsync()
    {
        GameWindows.CloseAll();
        OnChangeCellStart.Raise();
        InputManager.DisableInput();
        if (Game.Instance is not { } game || Entity.mainPlayer is not { } player || Object.Name != player.Frame) yield break;
        CurrentCell = Object.Name;
        HUDManager.instance?.SetJoystickHidden(HUDManager.JoystickHider.MapLoad, true);
        ApplySpeed(player);
        ClearLootDrops();
        TakePeople(game);
        FrameCamera(player);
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

    /// <summary>Moves the people's container into the cell, so that they walk with its ground.</summary>
    void TakePeople(Game game)
    {
        game.ResetEntityContainer();
        if (game.EntitiesContainer?.Transform is not { } people) return;
        people.Scale = new(entityScale, entityScale, 1);
        if (prlx?.Ground is { } ground) people.SetParent(ground.Transform);
        people.WorldPosition = new(0, 0, 3);
        game.KillEntities();
    }

    static void ClearLootDrops()
    {
        while (Scenes.FindTagged("LootDrop") is { } drop) drop.DestroyNow();
    }

    void FrameCamera(Player player)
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
        if (spawn != null) StandApart(player);
        if (player.eGO.IsAlive() && player.petGO.IsAlive()) player.petGO.Transform.WorldPosition = player.eGO.Transform.WorldPosition;
        if (Camera.Main?.Object.Get<CameraFollow>() is { } follow) follow.DelayLerp();
    }

    /// <summary>Whoever arrives where others stand takes a free place beside them, and says so.</summary>
    void StandApart(Player player)
    {
        if (player.eGO?.Transform is not { Parent: { } people } body) return;
        var others = new List<Vector2>();
        foreach (var other in Area.currentArea?.allEntities ?? [])
            if (other != player && other.Frame == player.Frame && other.currentState != Entity.State.Dead) others.Add(people.ToWorld(new(other.X, other.Y)));
        var pad = new Vector2(body.WorldPosition.X, body.WorldPosition.Y);
        // Exits lie at the edges.
        var middle = ConfinerCollider.OrNull()?.Bounds.Center ?? pad;
        if (!FreeGround.TryFind(pad, middle, out var place, others, Apart * people.WorldScale.Y) || place == pad) return;
        var here = people.ToLocal(place);
        var own = body.Object.Get<ClientMovementController>();
        own?.IsPlaced();
        player.storePosition(here.X, here.Y);
        player.setLocalPosition(here.X, here.Y);
        Run(TellPlace(own));
    }

    /// <summary>Only who has arrived is heard.</summary>
    static IEnumerator<Wait> TellPlace(ClientMovementController? own)
    {
        yield return Wait.NextFrame;
        own.OrNull()?.ReportPlace();
    }

    IEnumerator<Wait> SpawnMonstersInCellAsync()
    {
        yield return Wait.NextFrame;               // the player's own figure is enough for one
        foreach (var monster in Area.currentArea?.GetMonstersInFrame(Object.Name) ?? [])
        {
            if (Entity.mainPlayer?.Frame != Object.Name) yield break;
            if (monster.currentState != Entity.State.Dead) monster.spawnMonster();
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
            // He may have left while those before him appeared.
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

    /// <summary>Stands another player where the server has them, or on the place that they came by.</summary>
    public void Put(Player player)
    {
        if (player is not { X: 0, Y: 0 }) player.setLocalPosition(player.X, player.Y);
        else if (ResolveSpawn(player.Pad) is { } pad) player.setMapCellPosition(pad);
        else Log.Error($"[CELLMOVE] no pad to place '{player.Name}' in '{player.Frame}' (pad '{player.Pad}')");
    }

    IEnumerator<Wait> HideLoaderUI()
    {
        if (UIManager.IsShown("Loader"))
            for (float until = Clock.Unscaled + LongestWait; !IsPeopled && Clock.Unscaled < until;) yield return Wait.NextFrame;
        // A question, such as a summons, stays open.
        if (UIManager.IsShown("Loader")) UIManager.Exit();
        InputManager.EnableInput();
        HUDManager.instance?.SetJoystickHidden(HUDManager.JoystickHider.MapLoad, false);
        yield return Wait.Seconds(SettleTime);
        InputManager.EnableInput();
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
