using Everglow.Entities;

namespace Everglow.World;

/// <summary>The map that the player is in, and its entities.</summary>
public sealed partial class Area : Component
{
    public enum MapType { Quest, Town, Hometown }

    /// <summary>Raised while maps are changed, after the old one was removed and before the new one is created.</summary>
    public static Signal<ResponseAreaJoin> MoveToArea { get; } = new();
    /// <summary>Raised whenever the player leaves a cell or the map, to end what belongs to one cell.</summary>
    public static Signal changingMaps { get; } = new();
    public static Signal OnChangeAreaStart { get; } = new();
    public static Signal OnChangeAreaEnd { get; } = new();
    public static Signal<Entity> OnEntityAdded { get; } = new();
    public static Signal<Entity> OnEntityRemoved { get; } = new();

    public static Area? currentArea { get; private set; }
    public static SceneObject? currentAreaGO { get; private set; }
    [field: PerVisit] public static ResponseAreaJoin? areaData { get; private set; }
    [field: PerVisit] public static string previousAreaName { get; private set; } = "";

    /// <summary>Whether the player can leave the cell; a skill that still runs prevents it.</summary>
    public static Func<bool> PlayerMayLeave { get; set; } = static () => true;
    /// <summary>Plays a cutscene of the map.</summary>
    public static Action<int> PlayCutscene { get; set; } = static _ => { };
    /// <summary>Whether the player has completed a quest, and its name if the quest is known.</summary>
    public static Func<int, (bool IsComplete, string? Name)> AboutQuest { get; set; } = static _ => default;

    static Area() => Visit.AtEnd(static () =>
    {
        // A map that never ran does not clear these itself.
        if (!currentArea.IsAlive()) (currentArea, currentAreaGO) = (null, null);
        ClearStaticEvents();
    });

    public readonly List<Entity> allEntities = [];
    public readonly Dictionary<int, Monster> Monsters = [];
    public readonly Dictionary<string, MapCell> Cells = [];
    /// <summary>Those who have joined after the player, while his map or theirs still loads. They leave him his place.</summary>
    public readonly HashSet<Entity> Newcomers = [];

    /// <summary>Whether the server has chosen the place where the player arrives, and puts nobody else there.</summary>
    public bool HasKeptPlace { get; set; }

    bool isDisposed;

    public int ID { get; private set; }
    public string? Name { get; private set; }
    public string? DisplayName { get; private set; }
    public string? mapName { get; private set; }
    public string? PrefabName { get; private set; }
    public MapType Type { get; private set; }
    public string? Extra { get; private set; }
    public List<int> QuestIDs { get; private set; } = [];
    public MapPrefab? prefab { get; private set; }
    /// <summary>The cell that is shown.</summary>
    public MapCell? CurrentCell => prefab.OrNull()?.Current?.Get<MapCell>();

    public static string? HouseOwnerName => areaData?.houseData?.unm;
    public static bool isHouse => areaData?.houseData != null;
    public static bool isHouseOwner =>
        !string.IsNullOrEmpty(HouseOwnerName) && Entity.mainPlayer?.Name is { Length: > 0 } name
            && name.Equals(HouseOwnerName, StringComparison.OrdinalIgnoreCase);

    public static void ClearStaticEvents()
    {
        MoveToArea.Clear();
        changingMaps.Clear();
    }

    public void addEntity(Entity? e)
    {
        if (e == null || allEntities.Contains(e)) return;
        allEntities.Add(e);
        OnEntityAdded.Raise(e);
    }

    public void removeEntity(Entity? e)
    {
        if (e == null) return;
        if (e is Monster monster && Monsters.GetValueOrDefault(monster.monMapID) == monster) Monsters.Remove(monster.monMapID);
        Newcomers.Remove(e);
        if (allEntities.Remove(e)) OnEntityRemoved.Raise(e);
    }

    /// <summary>Adds a monster; an older one with the same number is removed from the map.</summary>
    public Monster addNewMonster(Monbranch branch)
    {
        var monster = new Monster(branch.MonMapID, branch, true);
        if (Monsters.GetValueOrDefault(branch.MonMapID) is { } old) removeEntity(old);
        addEntity(monster);
        return Monsters[branch.MonMapID] = monster;
    }

    /// <summary>Finds an entity by its target string, "p:7" or "m:3".</summary>
    public Entity? GetEntityByTargetString(string? ts)
    {
        if (string.IsNullOrEmpty(ts)) return null;
        if (ts[0] == 'p') return Entity.getPlayerByTargetString(ts);
        return ts.Length > 2 && ts[0] == 'm' && ts[1] == ':' && int.TryParse(ts.AsSpan(2), NumberStyles.AllowLeadingSign, null, out int id)
            ? Monsters.GetValueOrDefault(id) : null;
    }

    public Monster? GetMonsterByTargetString(string? ts) => GetEntityByTargetString(ts) as Monster;
    public SceneObject? GetEntityGameObjectByTargetString(string? ts) => GetEntityByTargetString(ts)?.getGameObject();
    public Entity? GetEntityByNameString(string? name) => string.IsNullOrEmpty(name) ? null : Entity.getPlayer(name);
    public Monster? getMonsterByMonMapID(int id) => Monsters.GetValueOrDefault(id);

    public List<Monster> GetMonstersInFrame(string? frame) => [.. Monsters.Values.Where(monster => monster.Frame == frame)];
    public List<Monster> GetMonstersInFrame() => GetMonstersInFrame(Entity.mainPlayer?.Frame);

    public bool hasCell(string? name) => name != null && Cells.ContainsKey(name);
    public Transform? GetSpawnPad(string frame, string? pad) => Cells.GetValueOrDefault(frame)?.GetSpawn(pad);

    /// <summary>The player that the server describes. The client's own player does not change.</summary>
    internal static Player Meet(ComUserData user)
    {
        var (known, former) = (Entity.getPlayer(user.Name), Entity.getPlayer(user.uid));
        if (known is { isMainPlayer: true } || former is { isMainPlayer: true }) return Entity.mainPlayer!;
        if (known != null && known == former)
        {
            known.SetUserData(user);
            return known;
        }
        // Somebody who signs in again may have another number, and the server may not have noticed yet that the old connection is gone.
        // Or the number belonged to somebody else before.
        SeeOff(known);
        SeeOff(former);
        if (Entity.playersByID.Count >= PlayerNames.MostKnown)
            SeeOff(Entity.AllPlayers().First(static other => !other.isMainPlayer));
        return new(user);
    }

    /// <summary>Removes a player who has left.</summary>
    internal static void SeeOff(Player? player)
    {
        currentArea?.removeEntity(player);
        player?.Dispose();
    }

    /// <summary>Shows another player who has entered the cell, or removes one who has left it.</summary>
    public void Receive(Player player)
    {
        if (Entity.mainPlayer == null || !player.inSameFrame())
        {
            player.DestroyGameObject();
            return;
        }
        player.LookIntoCell();
        // While the map loads no players are shown; the cell adds them all later.
        if (CurrentCell is not { } cell) return;
        if (!player.eGO.IsAlive()) Game.Instance?.createPlayerGO(player);
        player.eGO.OrNull()?.Get<MovementController>()?.Stop();
        cell.Put(player);
    }

    /// <summary>Rebuilds the avatars of all other players in this cell.</summary>
    public void reloadEntities()
    {
        foreach (var player in Entity.AllPlayers())
            if (!player.isMainPlayer && player.inSameFrame()) player.createAvatar();
    }

    protected override void OnDisabled()
    {
        isDisposed = true;
        CleanupMapLoader();
        if (currentArea == this)
        {
            currentArea = null;
            Game.Instance?.ResetEntityContainer();
        }
        HandOverSounds(currentArea);
    }

    protected override void OnDestroyed()
    {
        // A player who travels together with this one may already belong to the next map.
        foreach (var entity in allEntities)
            if (!entity.isMainPlayer && currentArea?.allEntities.Contains(entity) != true) entity.Dispose();
        allEntities.Clear();
        Monsters.Clear();
        if (currentAreaGO == Object) currentAreaGO = null;
    }
}
