using System.Collections.Immutable;
using Everglow.Assets;
using Everglow.Audio;
using Everglow.Editing;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Houses;

/// <summary>The furniture of the house that the player is in. What stands in the room shares its data with the plan.</summary>
public sealed class HouseItemManager : Singleton<HouseItemManager>
{
    public const int MaxItemsPerFrame = 100;
    const float LongestWait = 10;
    /// <summary>So many pieces appear in one frame, or it would take too long.</summary>
    const int AtOnce = 25;

    readonly Dictionary<int, HouseItem> itemLookup = [];
    readonly Dictionary<string, AssetBundleLoader> bundleCache = [];
    /// <summary>The plans of the rooms as the server has them, by their cells.</summary>
    StoredWork<ImmutableDictionary<string, string>> saved = null!;
    readonly List<HouseItemInstance> items = [];
    /// <summary>The plan of the house, by the cells of its rooms.</summary>
    Dictionary<string, HouseRoom> placementData = [];
    /// <summary>Counts the times that the room was filled, so that what loads for an earlier one does not appear.</summary>
    int loadEpoch;
    bool isEditMode;

    /// <summary>Raised when pieces were added or removed: the list shows its numbers again.</summary>
    public static Signal CountsChanged { get; } = new();

    /// <summary>Whether the player furnishes a room now. The list opens and closes with it.</summary>
    public static bool IsEditMode => Instance is { isEditMode: true };

    /// <summary>The house that this is. The player may move into another one while he is here.</summary>
    public int HouseID { get; private set; }
    /// <summary>Whether the stored plan made sense. If not, nothing may replace it unless the player clears the house.</summary>
    public bool IsReadable { get; private set; } = true;
    /// <summary>Whether the room differs from what is saved.</summary>
    public bool IsDirty => Frame is { } frame && IsChanged(frame);
    /// <summary>Whether any room differs from what is saved, or is being saved.</summary>
    internal bool HasUnsaved => !saved.IsSending && placementData.Keys.Any(IsChanged);
    public HouseItemInstance? selectedItem { get; private set; }

    static string? Frame => Entity.mainPlayer?.Frame;

    /// <summary>Furnishes a house that is about to open.</summary>
    internal static void Furnish(Area area)
    {
        if (Area.areaData?.houseData is not { } house) return;
        var manager = area.Object.Add<HouseItemManager>();
        manager.Init(house);
        area.WaitFor(manager.LoadArt());
    }

    void Init(mapHouseData house)
    {
        var owned = house.items ?? [];
        if (Area.isHouseOwner && house.items != null) Entity.myPlayerData.houseItems = [.. owned];
        foreach (var item in owned) itemLookup[item.ID] = item;
        HouseID = (owned.Find(IsHere) ?? owned.Find(static item => item is { ItemType: iType.House, Equipped: true }))?.ID ?? -1;
        var read = HouseRoom.ReadAll(house.sHouseInfo);
        (placementData, IsReadable) = (read ?? [], read != null && (house.items != null || read.Count == 0));
        foreach (var room in placementData.Values) room.Items.RemoveAll(item => !itemLookup.ContainsKey(item.ItemID));
        saved = new(Plans());
    }

    /// <summary>Shows a guest what the owner has saved, also one who is only just arriving.</summary>
    internal static void Refurnish(mapHouseData house)
    {
        Area.areaData?.houseData = house;
        if (Instance is not { } manager) return;
        manager.Init(house);
        manager.SpawnItemsForFrame();
    }

    /// <summary>Whether this map is that of a house. The owner may live in another one by now.</summary>
    static bool IsHere(HouseItem item) => item.ItemType == iType.House && item.PrefabName is { Length: > 0 } map
        && (map.Equals(Area.areaData?.strMapName, StringComparison.OrdinalIgnoreCase)
            || map.Equals(Area.areaData?.PrefabName, StringComparison.OrdinalIgnoreCase));

    protected override void OnEnabled()
    {
        Hear(MapCell.OnChangeCellStart, SpawnItemsForFrame);
        Hear(Area.OnChangeAreaStart, Leave);
    }

    /// <summary>Who is sent away while he furnishes has not been asked.</summary>
    void Leave()
    {
        if (HasUnsaved && !Journey.IsUnderWay) Toaster.Toast("You have left the house. The changes to its rooms are not saved.");
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        foreach (var loader in bundleCache.Values) loader.Dispose();
        HouseItemInstance.ClearOutlineCache();
    }

    /// <summary>Loads the art of the room that the player enters, so that all of it is there when he sees the room.</summary>
    IEnumerator<Wait> LoadArt()
    {
        var pieces = Shown().Select(placed => itemLookup[placed.ItemID]);
        var needed = pieces.Where(static item => item.Bundle != null).Select(LoaderOf).Distinct().ToList();
        foreach (var loader in needed) loader.Load();
        float until = Clock.Unscaled + LongestWait;
        while (needed.Exists(static loader => !loader.isDone) && Clock.Unscaled < until) yield return Wait.NextFrame;
    }

    /// <summary>The loader of an item's archive. One that has failed is replaced.</summary>
    AssetBundleLoader LoaderOf(HouseItem item)
    {
        string file = item.Bundle!.Filename ?? "";
        if (bundleCache.TryGetValue(file, out var known) && !known.isError) return known;
        known?.Dispose();
        var loader = bundleCache[file] = new(item.Bundle);
        loader.onError += error => Log.Warning($"[HouseItem] Failed to load bundle for {item.Name}: {error}");
        return loader;
    }

    HouseRoom RoomOf(string? frame) =>
        frame == null ? new() : placementData.TryGetValue(frame, out var room) ? room : placementData[frame] = new();

    /// <summary>The furniture of this room, or as much of it as a room can hold.</summary>
    IEnumerable<PlacedHouseItem> Shown() => RoomOf(Frame).Items.Take(MaxItemsPerFrame);

    /// <summary>Fills the room that the player is in, and empties the last one.</summary>
    void SpawnItemsForFrame()
    {
        ClearItemsForFrame();
        Run(ProcessLoadQueue([.. Shown()], loadEpoch));
    }

    IEnumerator<Wait> ProcessLoadQueue(PlacedHouseItem[] loadQueue, int epoch)
    {
        for (int i = 0; i < loadQueue.Length; i++)
        {
            if (i % AtOnce == 0) yield return Wait.NextFrame;
            if (epoch != loadEpoch) yield break;
            LoadItem(loadQueue[i]);
        }
    }

    void ClearItemsForFrame()
    {
        loadEpoch++;
        DeselectCurrent();
        foreach (var item in items) item.OrNull()?.Object.Destroy();
        items.Clear();
    }

    /// <summary>Puts a piece into the room once its art is there, unless either is gone by then.</summary>
    async void LoadItem(PlacedHouseItem placed, bool isNew = false)
    {
        var (epoch, item) = (loadEpoch, itemLookup[placed.ItemID]);
        if (item.Bundle == null || !await LoaderOf(item).LoadAsync() || !this.IsAlive() || epoch != loadEpoch) return;
        if (!RoomOf(Frame).Items.Contains(placed) || Area.currentArea?.Cells.GetValueOrDefault(Frame ?? "") is not { } cell) return;
        if (LoaderOf(item).getGameObject(item.PrefabName) is not { } art)
        {
            Log.Warning($"[HouseItem] {item.Name} has no art \"{item.PrefabName}\"");
            return;
        }
        var instance = SpawnItem(placed, art, cell, item);
        if (!isNew) return;
        SelectItem(instance);
        AudioManager.Play("SFX_House_Place");
    }

    HouseItemInstance SpawnItem(PlacedHouseItem placed, Template art, MapCell cell, HouseItem source)
    {
        var made = art.Instantiate(ResolveParallaxLayerParent(cell, placed.layerName));
        made.Name = $"HouseItem_{placed.ItemID}_{items.Count}";
        var instance = made.Add<HouseItemInstance>();
        instance.Init(placed, string.IsNullOrEmpty(placed.Meta) ? source.Meta : placed.Meta);
        instance.EnableCollider(isEditMode);
        items.Add(instance);
        return instance;
    }

    /// <summary>The level of the cell on which a layer's furniture stands, or the last one that it has.</summary>
    internal static Transform ResolveParallaxLayerParent(MapCell cell, string? layer)
    {
        if (cell.Object.GetBelow<BGParallax>(true) is not { levels: { Count: > 0 } levels }) return cell.Transform;
        return levels[Math.Min(HouseLayers.LevelOf(layer), levels.Count - 1)].Layer?.Transform ?? cell.Transform;
    }

    public void SetEditMode(bool on)
    {
        isEditMode = on;
        foreach (var item in items) item.EnableCollider(on);
        if (!on) DeselectCurrent();
    }

    public void SelectItem(HouseItemInstance item)
    {
        if (selectedItem == item) return;
        DeselectCurrent();
        selectedItem = item;
        item.Select();
        HouseUICanvasController.Instance?.Refresh();
    }

    public void DeselectCurrent()
    {
        if (selectedItem == null) return;
        selectedItem.OrNull()?.Deselect();
        selectedItem = null;
        HouseUICanvasController.Instance?.Refresh();
    }

    /// <summary>Puts a piece into the middle of the room.</summary>
    public void PlaceNewItem(HouseItem item)
    {
        if (!isEditMode) return;
        var room = RoomOf(Frame);
        if (room.Items.Count >= MaxItemsPerFrame)
        {
            HouseUICanvasController.ShowStatusText("<color=yellow>This room is full.</color>");
            return;
        }
        itemLookup[item.ID] = item;
        var placed = new PlacedHouseItem { ItemID = item.ID, Meta = item.Meta };
        if (room.Items.Exists(it => (it.ItemID, it.x, it.y) == (placed.ItemID, placed.x, placed.y)))
            HouseUICanvasController.ShowStatusText("<color=yellow>It hides the last one. Drag it to its place.</color>");
        room.Items.Add(placed);
        CountsChanged.Raise();
        LoadItem(placed, true);
    }

    public void RemoveItem(HouseItemInstance item)
    {
        DeselectCurrent();
        items.Remove(item);
        RoomOf(Frame).Items.Remove(item.data);
        item.Object.Destroy();
        AudioManager.Play("SFX_House_Remove");
        CountsChanged.Raise();
    }

    /// <summary>Shows the room as it is saved.</summary>
    public void ResetFrame()
    {
        if (Frame is { } frame) Reset(frame);
    }

    void Reset(string frame)
    {
        placementData[frame] = new(SavedPlan(frame));
        if (frame == Frame) SpawnItemsForFrame();
        CountsChanged.Raise();
    }

    /// <summary>How many pieces of an item stand in the whole house.</summary>
    public int GetPlacedCount(int itemID)
    {
        int count = 0;
        foreach (var room in placementData.Values)
            foreach (var item in room.Items)
                if (item.ItemID == itemID) count++;
        return count;
    }

    ImmutableDictionary<string, string> Plans() =>
        placementData.ToImmutableDictionary(static room => room.Key, static room => room.Value.Write());

    bool IsChanged(string frame) => GatherFrameSaveData(frame) != SavedPlan(frame);

    string SavedPlan(string frame) => saved.Stored.GetValueOrDefault(frame, "[]");

    /// <summary>The plan of a room, as it is stored.</summary>
    public string GatherFrameSaveData(string frame) => placementData.GetValueOrDefault(frame)?.Write() ?? "[]";

    /// <summary>Asks the server to store a room as it is now.</summary>
    /// <param name="ended">Gets the reason why it has not.</param>
    public void Save(string frame, Action<string?> ended)
    {
        string plan = GatherFrameSaveData(frame);
        var before = saved.Stored;
        Send(frame, plan, rooms => rooms.SetItem(frame, plan), failure =>
        {
            // He may have stopped furnishing before the server agreed, and sees the former room.
            if (failure == null && !isEditMode) Follow([frame], before);
            ended(failure);
        });
    }

    /// <summary>Asks the server to empty a room, or with "*" the whole house. The furniture goes when it has agreed.</summary>
    /// <param name="ended">Gets the reason why it has not.</param>
    public void Clear(string frame, Action<string?> ended)
    {
        var before = Plans();
        Send(frame, "[]", rooms => frame == "*" ? rooms.Clear() : rooms.Remove(frame), failure =>
        {
            if (failure == null) Follow(frame == "*" ? before.Keys : [frame], before);
            ended(failure);
        });
    }

    /// <summary>Shows rooms as they are saved by now, except those that the player has changed since.</summary>
    void Follow(IEnumerable<string> rooms, ImmutableDictionary<string, string> before)
    {
        if (!this.IsAlive()) return;
        foreach (string room in rooms)
            if (GatherFrameSaveData(room) == before.GetValueOrDefault(room, "[]")) Reset(room);
    }

    void Send(string frame, string plan, Func<ImmutableDictionary<string, string>, ImmutableDictionary<string, string>> change,
        Action<string?> ended) =>
        saved.Send(new RequestHouseSave(HouseID, frame, plan), change, static answer => answer.success, answer =>
        {
            IsReadable |= frame == "*" && answer is { success: true };
            ended(ReasonOf(answer));
        });

    static string? ReasonOf(ResponseHouseSave? answer) =>
        answer is { success: true } ? null : answer?.reason is { Length: > 0 } reason ? reason : "Failed to save house. Try again.";
}
