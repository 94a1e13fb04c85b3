using System.Numerics;
using Everglow.AudioFx;
using Everglow.Core.Util;
using Everglow.Ui.Effects;
using Everglow.Ui.Windows;

namespace Everglow.World;

/// <summary>The map that the player is in, and everybody there.</summary>
public sealed class Area : Component
{
    /// <summary>Raised during a join, when the old map is gone and the new one has not begun.</summary>
    public static Signal<ResponseAreaJoin> MoveToArea { get; } = new();
    public static Signal OnChangeAreaStart { get; } = new();
    public static Signal OnChangeAreaEnd { get; } = new();
    public static Signal<Entity> OnEntityAdded { get; } = new();
    public static Signal<Entity> OnEntityRemoved { get; } = new();

    public static Area? currentArea { get; private set; }
    public static SceneObject? currentAreaGO { get; private set; }
    public static ResponseAreaJoin? areaData { get; private set; }
    public static string previousAreaName { get; private set; } = "";

    static Area() => Visit.AtEnd(static () =>
    {
        (areaData, previousAreaName) = (null, "");
        ClearStaticEvents();
    });

    public readonly List<Entity> allEntities = [];
    public readonly Dictionary<int, Monster> Monsters = [];
    public readonly Dictionary<string, MapCell> Cells = [];

    const float LongestWait = 3, MapShare = 0.9f;      // of the bar of the loader
    /// <summary>How far from others people arrive, in the units that people are measured in.</summary>
    const float Apart = 3;

    AssetBundleLoader? mapLoader;
    bool isDisposed, isFilled;

    public int ID { get; private set; }
    public string? Name { get; private set; }
    public string? DisplayName { get; private set; }
    public string? mapName { get; private set; }
    public MapPrefab? prefab { get; private set; }
    /// <summary>The part of the map that is shown.</summary>
    public MapCell? CurrentCell => prefab.OrNull()?.Current?.Get<MapCell>();

    public static void ClearStaticEvents() => MoveToArea.Clear();

    public void addEntity(Entity? e)
    {
        if (e == null || allEntities.Contains(e)) return;
        allEntities.Add(e);
        OnEntityAdded.Raise(e);
    }

    public void removeEntity(Entity? e)
    {
        if (e == null) return;
        if (e is Monster monster) Monsters.Remove(monster.monMapID);
        if (allEntities.Remove(e)) OnEntityRemoved.Raise(e);
    }

    /// <summary>The one that "p:7" or "m:3" stands for.</summary>
    public Entity? GetEntityByTargetString(string? ts)
    {
        if (string.IsNullOrEmpty(ts)) return null;
        if (ts[0] == 'p') return Entity.getPlayerByTargetString(ts);
        return ts.Length > 2 && ts[0] == 'm' && ts[1] == ':' && int.TryParse(ts.AsSpan(2), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int id) ? Monsters.GetValueOrDefault(id) : null;
    }

    public Monster? GetMonsterByTargetString(string? ts) => GetEntityByTargetString(ts) as Monster;

    /// <summary>Dresses all other players in this part of the map anew.</summary>
    public void reloadEntities()
    {
        foreach (var player in Entity.AllPlayers())
            if (!player.isMainPlayer && player.inSameFrame()) player.createAvatar();
    }

    /// <summary>Leaves the old map and brings the player into the next one.</summary>
    public static void setupMap(ResponseAreaJoin data)
    {
        Curtain.Draw(Curtain.Slow);
        OnChangeAreaStart.Raise();
        if (Entity.mainPlayer is { } player)
        {
            if (data.isGoTo || data.serverSpawn) (player.X, player.Y, player.gotoPositionPending) = (data.x, data.y, true);
            else if (data.Pad != "Custom") player.ResetPosition();
        }
        previousAreaName = currentArea?.mapName ?? data.strMapName ?? "";
        tearDownCurrentMap();
        if (Entity.mainPlayer is { } here) (here.Frame, here.Pad) = (data.Frame, data.Pad);
        MoveToArea.Raise(data);
        buildNewMap(data);
    }

    static void tearDownCurrentMap()
    {
        foreach (var entity in currentArea?.allEntities.ToList() ?? [])
            if (!entity.isMainPlayer) entity.DestroyGameObject();
        currentAreaGO?.Destroy();
    }

    static void buildNewMap(ResponseAreaJoin data)
    {
        areaData = data;
        RespawnBind.Clear();
        currentAreaGO = new SceneObject("CurrentArea", Game.Instance?.Transform);
        var area = currentArea = currentAreaGO.Add<Area>();
        (area.ID, area.Name, area.DisplayName, area.mapName) = (data.areaId, data.areaName, data.DisplayName, data.strMapName);
        UILoader.LoadingProgressMsg = "Joining " + data.DisplayName;
        UIManager.ChangeState("Loader");
        area.loadMap(data);
    }

    void loadMap(ResponseAreaJoin data)
    {
        mapLoader = new(data.Bundle);
        mapLoader.onComplete += loader =>
        {
            if (isDisposed || currentArea != this)
            {
                loader.Dispose();
                return;
            }
            StopRoutines();
            try { Enter(data, loader); }
            catch (Exception error) { Log.Error("Error loading map: " + error); }
            finally { loader.Dispose(); }
        };
        mapLoader.onError += error =>
        {
            if (isDisposed || currentArea != this) return;
            Log.Error("Error loading map: " + error);
            UILoader.Instance?.ErrorOut("Error loading map");
        };
        if (data.Bundle == null)
        {
            Log.Error($"the map {data.strMapName} names no archive");
            UILoader.Instance?.ErrorOut("Error loading map");
            return;
        }
        Run(ShowProgress(mapLoader));
        mapLoader.Load();
    }

    static IEnumerator<Wait> ShowProgress(AssetBundleLoader loader)
    {
        while (!loader.isDone)
        {
            UILoader.ProgressUpdate.Raise(loader.GetProgress());
            yield return Wait.EndOfFrame;
        }
    }

    void Enter(ResponseAreaJoin data, AssetBundleLoader loader)
    {
        foreach (var user in data.uoBranch ?? [])
        {
            var known = Entity.getPlayer(user.Name);
            known?.SetUserData(user);
            addEntity(known ?? new Player(user));
        }
        addEntity(Entity.mainPlayer);
        foreach (var branch in data.monBranch ?? [])
        {
            if (Monsters.ContainsKey(branch.MonMapID)) continue;
            var monster = Monsters[branch.MonMapID] = new Monster(branch.MonMapID, branch, true);
            addEntity(monster);
        }
        if (loader.getGameObject(data.PrefabName) is not { } template)
        {
            ChatLines.Add($"<color=red><b>Tried to load Map ID# {ID}, but Prefab: {data.PrefabName} was not found.</b></color>");
            UILoader.Instance?.ErrorOut("Error loading map");
            return;
        }
        prefab = template.Instantiate(Transform).GetBelow<MapPrefab>(true);
        if (prefab == null)
        {
            Log.Error($"MapPrefab component was not found in instantiated map {data.PrefabName}.");
            UILoader.Instance?.ErrorOut("Error loading map");
            return;
        }
        prefab.Default = null;
        var cells = new List<MapCell>();
        Object.GetAllBelow(cells, true);
        foreach (var cell in cells) Cells[cell.Object.Name] = cell;
        string frame = data.Frame != null && Cells.ContainsKey(data.Frame) ? data.Frame : RespawnBind.DefaultFrame;
        prefab.Change(frame);
        Run(Fill(frame, data.Pad));
    }

    /// <summary>Puts one after the other into the cell, so that no frame has to build them all.</summary>
    IEnumerator<Wait> Fill(string frame, string? pad)
    {
        if (Cells.GetValueOrDefault(frame) is not { } cell) yield break;
        Game.getEntityContainer().Transform.Scale = new(cell.entityScale, cell.entityScale, 1);
        Entities.Movement.EntityMovementUpdater.cellSpeed = Num.Round(cell.entitySpeed * cell.entityScale);
        if (Entity.mainPlayer is { } player)
        {
            player.Frame = frame;
            Place(player, cell, pad);
        }
        Run(Open(frame));
        OnChangeAreaEnd.Raise();
        foreach (var entity in allEntities.ToList())
        {
            if (entity.isMainPlayer || entity.Frame != frame || entity.currentState == Entity.State.Dead) continue;
            yield return Wait.EndOfFrame;
            if (entity is Player other) Place(other, cell, other.Pad);
            else (entity as Monster)?.spawnMonster();
        }
        isFilled = true;
    }

    /// <summary>Shows the map when its people stand in it, or when that takes too long.</summary>
    IEnumerator<Wait> Open(string frame)
    {
        for (float waited = 0; waited < LongestWait; waited += Clock.UnscaledDelta)
        {
            float dressed = DressedShare(frame);
            if (isFilled && dressed == 1) break;
            UILoader.ProgressUpdate.Raise(MapShare + (1 - MapShare) * dressed);
            yield return Wait.NextFrame;
        }
        if (UIManager.IsShown("Loader")) UIManager.Exit();
    }

    float DressedShare(string frame)
    {
        int all = 0, ready = 0;
        foreach (var entity in allEntities)
        {
            if (entity.Frame != frame || entity.currentState == Entity.State.Dead) continue;
            all++;
            // Some are only there for staff and never get a figure.
            if (entity.avt.OrNull() is { } avatar ? !avatar.isLoading : isFilled) ready++;
        }
        return all == 0 ? 1 : ready / (float)all;
    }

    static void Place(Player player, MapCell cell, string? pad)
    {
        bool isSent = player.gotoPositionPending;
        player.DestroyGameObject();
        player.init();
        player.gotoPositionPending = false;
        if (player.X != 0 || player.Y != 0) player.setLocalPosition(player.X, player.Y);
        else if (cell.GetSpawn(pad) is { } spawn) player.setMapCellPosition(spawn);
        if (player.isMainPlayer && !isSent) StandApart(player);
    }

    /// <summary>Whoever arrives where others stand takes a free place beside them, and says so.</summary>
    static void StandApart(Player player)
    {
        var ground = Game.getEntityContainer().Transform;
        var others = new List<Vector2>();
        foreach (var other in currentArea?.allEntities ?? [])
            if (other != player && other.Frame == player.Frame && other.currentState != Entity.State.Dead) others.Add(ground.ToWorld(new(other.X, other.Y)));
        var at = player.eGO!.Transform.WorldPosition;
        var wanted = new Vector2(at.X, at.Y);
        if (!FreeGround.TryFind(wanted, wanted, out var place, others, Apart * ground.WorldScale.Y) || place == wanted) return;
        var here = ground.ToLocal(place);
        player.storePosition(here.X, here.Y);
        player.setLocalPosition(here.X, here.Y);
        player.eGO.Get<Entities.Movement.ClientMovementController>()?.BroadcastMovement(true);
    }

    /// <summary>Shows somebody who has just come into this part of the map.</summary>
    public void Receive(Player player)
    {
        // Whoever comes while the map loads is placed with all others.
        if (CurrentCell is not { } cell) return;
        if (!player.eGO.IsAlive()) player.init();
        if (player is { X: 0, Y: 0 } && cell.GetSpawn(player.Pad) is { } spawn) player.setMapCellPosition(spawn);
        else player.setLocalPosition(player.X, player.Y);
        player.eGO.OrNull()?.Get<Entities.Movement.MovementController>()?.Stop();
    }

    protected override void OnDisabled()
    {
        isDisposed = true;
        mapLoader?.Dispose();
        if (currentArea == this) currentArea = null;
    }

    protected override void OnDestroyed()
    {
        foreach (var entity in allEntities)
            if (!entity.isMainPlayer) entity.Dispose();
        allEntities.Clear();
        Monsters.Clear();
    }
}
