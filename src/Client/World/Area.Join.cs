using Everglow.Assets;
using Everglow.Audio;
using Everglow.Engine.Platform;
using Everglow.Entities;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.World;

// Changing maps: from the request to the new map.
public sealed partial class Area
{
    const float TransferDebounce = 1.2f, NeverSent = -999;
    /// <summary>How long the server may take to let the player in.</summary>
    internal const float LongestWait = 10;
    internal const string StartTown = "kessford";
    /// <summary>What the player does without until he sees the place.</summary>
    internal const Held Arriving = Held.Keys | Held.Windows;

    [PerVisit] static float lastTransferSent = NeverSent;
    /// <summary>How many joins have failed in a row.</summary>
    [PerVisit] static int failedJoins;

    AssetBundleLoader? mapLoader;
    bool hasFailed;
    readonly List<Routine> awaited = [];

    /// <summary>Raised when the present map is about to go, also when it only loads again.</summary>
    public static Signal Closing { get; } = new();

    /// <summary>Raised when a map is loaded and about to open.</summary>
    /// <remarks>Listeners that still have to load something for it call <see cref="WaitFor"/>.</remarks>
    public static Signal<Area> Opening { get; } = new();

    /// <summary>The map opens only after these steps, so they need a time limit.</summary>
    public void WaitFor(IEnumerator<Wait> steps) => awaited.Add(Run(steps));

    /// <summary>Requests another map, unless the player cannot leave now.</summary>
    public static void moveToArea(string areaName, string frame, string pad)
    {
        if (Entity.mainPlayer is not { } player || !player.canChangeMaps()) return;
        string[] parts = areaName.Split('-');
        SendTransfer(parts[0], parts.Length > 1 ? parts[1] : "0", frame, pad);
    }

    public static void moveToArea(string areaName) => moveToArea(areaName, RespawnBind.DefaultFrame, RespawnBind.DefaultPad);

    /// <summary>Requests another map; a second request within a short time is dropped.</summary>
    public static void SendTransfer(string map, string instance, string frame, string pad)
    {
        float now = Host.Current.Clock.Unscaled;
        if (now - lastTransferSent is >= 0 and < TransferDebounce) return;
        lastTransferSent = now;
        Journey.Begin(new RequestMoveToArea(Entity.mainPlayer?.Name ?? "", map, instance, frame, pad));
    }

    /// <summary>Requests another cell of this map.</summary>
    public void GoToCell(string? frame, string? pad) => Journey.Go(new RequestMoveToCell(frame, pad));

    /// <summary>Brings the player to a place that he has chosen, here or in another map, unless he cannot leave now.</summary>
    /// <param name="map">Its name.</param>
    /// <param name="cell">Where in it; without one he arrives where everybody does.</param>
    /// <param name="pad">The place in that cell.</param>
    public static void TravelTo(string map, string? cell, string? pad)
    {
        bool isHere = map.Equals(currentArea?.mapName, StringComparison.OrdinalIgnoreCase);
        if (string.IsNullOrEmpty(cell)) moveToArea(map);
        else if (!isHere) moveToArea(map, cell, pad ?? RespawnBind.DefaultPad);
        else if (Entity.mainPlayer?.canChangeMaps() == true) currentArea?.GoToCell(cell, pad);
    }

    /// <summary>Removes the old map and loads the next one.</summary>
    public static void setupMap(ResponseAreaJoin data)
    {
        Landing.Begin(data);
        UILoader.CallOff();
        Curtain.Draw(Curtain.Slow);
        OnChangeAreaStart.Raise();
        Journey.End();             // only now, because some ask whether the player wanted to go
        SettingsManager.AddKnownMap(data.strMapName);
        if (Entity.mainPlayer is { } player)
        {
            if (data.isGoTo || data.serverSpawn) (player.X, player.Y, player.gotoPositionPending) = (data.x, data.y, true);
            else if (data.Pad != "Custom") player.ResetPosition();
        }
        previousAreaName = currentArea?.mapName ?? data.strMapName ?? "";
        tearDownCurrentMap();
        if (Entity.mainPlayer is { } here) (here.Frame, here.Pad, here.pvpTeam) = (data.Frame, data.Pad, (byte)data.pvpTeam);
        MoveToArea.Raise(data);
        buildNewMap(data);
    }

    /// <summary>Rebuilds the present map.</summary>
    public static void reloadMap(ResponseAreaJoin data)
    {
        Curtain.Draw(Curtain.Slow);
        if (Entity.mainPlayer is { } player)
        {
            (player.X, player.Y, player.gotoPositionPending) = (data.x, data.y, true);
            if (!string.IsNullOrEmpty(data.Frame)) (player.Frame, player.Pad) = (data.Frame, data.Pad);
        }
        try
        {
            tearDownCurrentMap();
            buildNewMap(data);
        }
        catch
        {
            currentArea?.Hold(Held.Nothing);
            UIManager.ChangeState("HUD");
            throw;
        }
    }

    static void tearDownCurrentMap()
    {
        Closing.Raise();
        currentArea?.exitCell(true);
        Game.Instance?.KillEntities();
        Game.Instance?.ResetEntityContainer();
        cleanupOldMap();
    }

    static void cleanupOldMap()
    {
        AudioManager.LeaveArea();
        currentAreaGO?.Destroy();
    }

    static void buildNewMap(ResponseAreaJoin data)
    {
        areaData = data;
        NameLabelManager.KillNonMainPlayerNames();
        RespawnBind.Clear();
        currentAreaGO = new SceneObject("CurrentArea", Game.Instance?.Transform);
        var area = currentArea = currentAreaGO.Add<Area>();
        area.Hold(Arriving);
        area.setData(data);
        UILoader.LoadingProgressMsg = "Joining " + data.DisplayName;
        UIManager.ChangeState("Loader");
        area.Run(area.Join(data));
    }

    void setData(ResponseAreaJoin data)
    {
        (ID, Name, DisplayName, mapName, PrefabName) = (data.areaId, data.areaName, data.DisplayName, data.strMapName, data.PrefabName);
        (Type, Extra, QuestIDs) = ((MapType)data.intType, data.sExtra, data.QuestIDs ?? []);
        SoundtrackID = data.SoundtrackBundle == null ? 0 : data.SoundtrackID;
        // At once: if a player leaves while the map still loads, this older list must not add him again.
        foreach (var user in data.uoBranch ?? []) addEntity(Meet(user));
        addEntity(Entity.mainPlayer);
        foreach (var branch in data.monBranch ?? [])
            if (!Monsters.ContainsKey(branch.MonMapID)) addNewMonster(branch);
    }

    /// <summary>Loads everything that the map needs; every failure returns the player to a safe map.</summary>
    IEnumerator<Wait> Join(ResponseAreaJoin data)
    {
        if (data.Bundle == null || string.IsNullOrEmpty(data.PrefabName))
        {
            Fail($"the map {mapName} names no {(data.Bundle == null ? "archive" : "template")}");
            yield break;
        }
        mapLoader = new(data.Bundle);
        mapLoader.Load();
        while (!mapLoader.isDone)
        {
            UILoader.LoadingProgressMsg = "Joining " + DisplayName;
            UILoader.ProgressUpdate.Raise(mapLoader.GetProgress());
            yield return Wait.NextFrame;
        }
        if (mapLoader.isError)
        {
            Fail(mapLoader.Error!);
            yield break;
        }
        Opening.Raise(this);
        for (int i = 0; i < awaited.Count; i++) yield return Wait.For(awaited[i]);
        if (currentArea != this) yield break;      // the map was changed or reloaded meanwhile
        if (!BuildCells(data)) yield break;
        GoToCell(Entity.mainPlayer?.Frame, Entity.mainPlayer?.Pad);
        OnChangeAreaEnd.Raise();
        float until = Clock.Unscaled + LongestWait;
        yield return Wait.Until(() => CurrentCell != null || Clock.Unscaled >= until);
        if (CurrentCell == null) Fail($"nobody let the player into {mapName}");
    }

    bool BuildCells(ResponseAreaJoin data)
    {
        var template = mapLoader?.getGameObject(data.PrefabName);
        SceneObject? made;
        UsedMemory.Forget();
        try { made = template?.Instantiate(Transform, true); }
        catch (Exception error)
        {
            Fail($"the map {mapName} cannot be made: {error.Message}");
            return false;
        }
        CleanupMapLoader();
        if (made == null)
        {
            ChatLines.Add($"<color=red><b>Tried to load Map ID# {ID}, but Prefab: {data.PrefabName} was not found.</b></color>");
            Fail($"the map {mapName} has no template {data.PrefabName}");
            return false;
        }
        made.Transform.WorldPosition = default;
        prefab = made.GetBelow<MapPrefab>(true);
        if (prefab == null)
        {
            Fail($"MapPrefab component was not found in instantiated map {data.PrefabName}.");
            return false;
        }
        StartMusic(prefab);
        prefab.Default = null;
        fillCells();
        return true;
    }

    void fillCells()
    {
        Cells.Clear();
        var cells = new List<MapCell>();
        Object.GetAllBelow(cells, true);
        foreach (var cell in cells)
        {
            if (Cells.ContainsKey(cell.Object.Name))
                Log.Warning($"Duplicate MapCell name found: {cell.Object.Name}. Replacing previous entry.");
            Cells[cell.Object.Name] = cell;
        }
    }

    void CleanupMapLoader()
    {
        mapLoader?.Dispose();
        mapLoader = null;
    }

    /// <summary>Gives this map up. The player is sent to the previous map, then to the start town, and at last out of the game.</summary>
    /// <param name="why">The reason, for the log.</param>
    /// <param name="isWayBack">Whether the way back has failed too; any other second failure changes nothing.</param>
    internal void Fail(string why, bool isWayBack = false)
    {
        if (isDisposed || currentArea != this || hasFailed && !isWayBack) return;
        hasFailed = true;
        Log.Error("Error loading map: " + why);
        CleanupMapLoader();
        if (Entity.mainPlayer is { } player) player.gotoPositionPending = false;
        failedJoins++;
        if (failedJoins > 2)
        {
            // Another overlay may have replaced the loader.
            UIManager.ChangeState("Loader");
            UILoader.Instance?.ErrorOut("Error loading map");
        }
        else
            Game.Instance?.JoinPreviousMap(failedJoins > 1 || previousAreaName == "" || previousAreaName == mapName ? StartTown
                : previousAreaName);
    }

    /// <summary>The player has arrived in a cell of this map.</summary>
    internal static void Arrived()
    {
        failedJoins = 0;
        currentArea?.Hold(Held.Nothing);
        UILoader.CallOff();
    }

    /// <summary>Ends what belongs to the cell that the player leaves, or to the whole map.</summary>
    public void exitCell(bool fullReset)
    {
        changingMaps.Raise();
        foreach (var entity in allEntities.ToArray()) entity.onLeavingFrame();
        if (Entity.mainPlayer is not { } player) return;
        if (!fullReset)
        {
            player.SoftResetCombatStates();
            return;
        }
        player.ResetCombatStates();
        player.target = null;
    }
}
