using System.Numerics;
using Everglow.Assets;

namespace Everglow.Entities;

/// <summary>Everything that stands in the world and can be targeted.</summary>
public abstract partial class Entity : IDisposable
{
    public enum State { Dead, Alive, Combat }
    public enum EntType { Player, Monster }
    public enum Direction { Left, Right }
    /// <summary>The last one has no name.</summary>
    public enum Race { None, Human, Orc, Dragonkin, Undead, Chaos, Elemental, Seventh }
    public enum Element { None, Fire, Metal, Earth, Water, Ice, Darkness, Light, Energy, Wind }
    public enum ReactionType { neutral, Hostile, Friendly, pvpA, pvpB, NonInteractive }

    /// <summary>What distances between people are measured by.</summary>
    public const float ScaleFactor = 0.8f;

    [field: PerVisit] public static MyPlayerData myPlayerData { get; set; } = new();
    /// <summary>The player of this client.</summary>
    public static Player? mainPlayer { get; protected set; }
    public static Dictionary<int, Player> playersByID { get; } = [];
    public static Dictionary<string, Player> playersByName { get; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Finds somebody by the address that messages use; the map knows its own people.</summary>
    public static Func<string?, Entity?> Nearby { get; set; } = static _ => null;
    /// <summary>Whether the player may walk about and touch things.</summary>
    public static Func<bool> MapTakesInput { get; set; } = static () => false;
    /// <summary>Whether the server knows the shape of the map, so that it wants to know where feet stand.</summary>
    [PerVisit] public static bool mapHasGeometry;

    public static Signal<Player> OnPlayerAdded { get; } = new();
    public static Signal<Player> OnPlayerRemoved { get; } = new();
    public static Signal<Entity> EnteredCombat { get; } = new();
    public static Signal<Entity> LeftCombat { get; } = new();
    /// <summary>Raised when somebody has fallen and gone.</summary>
    public static Signal<Entity> Killed { get; } = new();

    /// <summary>Raised when somebody begins to fall.</summary>
    public static Signal<Entity> DeathStarted { get; } = new();
    /// <summary>Raised when somebody lies there.</summary>
    public static Signal<Entity> Fell { get; } = new();
    /// <summary>Raised when all auras of somebody have ended at once.</summary>
    public static Signal<Entity> AurasCleared { get; } = new();
    /// <summary>Raised when somebody stands up from the dead and is seen.</summary>
    public static Signal<Entity> Revived { get; } = new();
    /// <summary>Raised when somebody's object has been made.</summary>
    public static Signal<Entity> Placed { get; } = new();
    /// <summary>Raised before the figure of somebody goes.</summary>
    public static Signal<Entity> Vanishing { get; } = new();
    /// <summary>Raised when an avatar is to be built anew.</summary>
    public static Signal<Entity> Dressing { get; } = new();
    /// <summary>Raised with the shape and the size that the server says somebody has borrowed, or with none.</summary>
    public static Signal<(Entity It, MonsterShape? Shape, float Size)> ShapeTold { get; } = new();
    /// <summary>Raised when somebody jumps or is steered, which ends what he showed for fun.</summary>
    public static Signal<Entity> Moved { get; } = new();
    /// <summary>Raised when somebody is left behind in a cell, or the player leaves it.</summary>
    public static Signal<Entity> LeftFrame { get; } = new();
    /// <summary>Raised with the state before whenever somebody's state is set, even to the same.</summary>
    public static Signal<(Entity It, State Before)> StateSet { get; } = new();
    /// <summary>Raised when skills no longer tie somebody; with whether the server owes his skills nothing more either.</summary>
    public static Signal<(Entity It, bool Wholly)> Released { get; } = new();
    /// <summary>Raised with the target that this client's player has now.</summary>
    public static Signal<Entity?> PlayerTargetSet { get; } = new();
    /// <summary>Raised before this client's player lets go of somebody who has fallen.</summary>
    public static Signal<Entity?> PlayerLosesTarget { get; } = new();

    static Entity() => Visit.AtEnd(static () =>
    {
        clearEntities();
        ClearStaticEvents();
    });

    readonly List<object> parts = [];
    State state = State.Alive;
    int hp;
    Direction facing = Direction.Right;
    Entity? aim;

    public virtual string Name { get; set; } = "";
    public virtual int ID { get; set; }
    public virtual int Level { get; set; }
    public string Subtitle = "";
    /// <summary>A line for developers.</summary>
    public string MetaData = "";
    /// <summary>Its address in messages ("p:7", "m:3"), and the name of its object.</summary>
    public string TargetString { get; protected set; } = "";
    public EntType type { get; protected init; }
    /// <summary>The cell that it stands in, and the pad that it came by.</summary>
    public string? Frame, Pad;
    public float X, Y, origX, origY;
    public bool gotoPositionPending;
    public byte pvpTeam;
    /// <summary>The dialog that a click opens; -1 for none.</summary>
    public int apopID = -1;
    public ReactionType reactionType;
    public Race race;
    /// <summary>Whether it lives in the world; previews do not.</summary>
    public bool inGame = true;
    public bool isMainPlayerStandIn;
    public bool isMovementBlocked, isDirectionBlocked, isDashing;
    /// <summary>What a blow or a spell has done to it, until the server says otherwise.</summary>
    public bool isStunned, isRooted;
    /// <summary>Damage that has been announced and not been seen yet.</summary>
    public int damageTickets;
    int pendingSent, pendingShown;
    /// <summary>How often it has stood up from the dead.</summary>
    internal int lives;
    public int ResourceColor, ResourceStart, ThresholdColor;
    public float Threshold;
    public int MaxRP { get; set; }
    public int RP { get; set; }

    /// <summary>Raised when the target of this client's player changes.</summary>
    public Signal targetChanged { get; } = new();

    /// <summary>The dead only come back to life.</summary>
    public State currentState
    {
        get => state;
        set
        {
            var old = state;
            if (value != State.Alive && old == State.Dead) return;
            state = value;
            updateNameColor();
            StateSet.Raise((this, old));
            if (old == State.Combat == (value == State.Combat)) return;
            if (value == State.Combat) EnteredCombat.Raise(this);
            else LeftCombat.Raise(this);
        }
    }

    public virtual int MaxHP => 0;
    public virtual int HP
    {
        get => hp;
        set => hp = Math.Max(0, Math.Min(value, MaxHP));
    }

    public Direction direction
    {
        get => facing;
        set
        {
            if (KeepsFacing) return;
            facing = value;
            moveUpdater?.setDirection(value);
            ChangeDirection();
        }
    }

    /// <summary>The hit points that the server expects, as soon as all damage has been seen.</summary>
    public int PendingHP
    {
        get => damageTickets > 0 ? pendingShown : pendingShown = pendingSent;
        set => pendingSent = value;
    }

    /// <summary>Whether its legs do not obey.</summary>
    public bool IsHeld => isDashing || isMovementBlocked || isStunned || isRooted;
    /// <summary>Whether it keeps its looking direction whatever happens.</summary>
    protected virtual bool KeepsFacing => false;

    public Entity? target
    {
        get => aim;
        set
        {
            if (value != null && (value == aim || value.currentState == State.Dead)) return;
            aim = value;
            if (!isMainPlayer) return;
            targetChanged.Raise();
            if (value == null) Targetable.HideIcon();
            PlayerTargetSet.Raise(value);
        }
    }

    /// <summary>What another area keeps about this entity, made when it is first asked for.</summary>
    public T Part<T>(Func<Entity, T> make) where T : class
    {
        foreach (object part in parts)
            if (part is T found) return found;
        var made = make(this);
        parts.Add(made);
        return made;
    }

    /// <summary>Shows the shape that somebody has had before this client saw him.</summary>
    public void ApplyReplicatedMonTransform(AssetBundleData? bundle, string? linkage, float? scale, string? buttonIcon, int? buttonApopID)
    {
        bool isBorrowed = bundle != null && !string.IsNullOrEmpty(linkage) && scale > 0;
        ShapeTold.Raise((this, isBorrowed ? new(bundle!, linkage!, buttonIcon, buttonApopID ?? 0) : null, scale ?? 1));
    }

    public bool isMainPlayer => this == mainPlayer;
    public bool isPlayer => type == EntType.Player;
    public bool isHostile => reactionType == ReactionType.Hostile;
    public bool inSameFrame() => isMainPlayer || Frame == mainPlayer?.Frame;

    /// <summary>Steps from the player of this client, along the way that it faces.</summary>
    public Vector3 Heading
    {
        get
        {
            if (getGameObject() is not { } own || mainPlayer?.getGameObject() is not { } viewer) return new(float.NegativeInfinity);
            var way = own.Transform.WorldPosition - viewer.Transform.WorldPosition;
            return viewer.Transform.Scale.X > 0 ? way : -way;
        }
    }

    /// <summary>Orders what lies ahead before what lies behind, and near before far.</summary>
    public static int compareDistance(Entity a, Entity b)
    {
        var (ha, hb) = (a.Heading, b.Heading);
        if (ha.X < 0 && hb.X >= 0) return 1;
        if (hb.X < 0 && ha.X >= 0) return -1;
        return ha.Length().CompareTo(hb.Length());
    }

    public static void addPlayer(Player player)
    {
        if (playersByID.TryGetValue(player.ID, out var known) && known != player && known.Name != player.Name) playersByName.Remove(known.Name);
        playersByID[player.ID] = player;
        playersByName[player.Name] = player;
        OnPlayerAdded.Raise(player);
    }

    /// <summary>Does nothing for one who has been replaced meanwhile.</summary>
    public static void removePlayer(Player player)
    {
        if (playersByID.GetValueOrDefault(player.ID) != player) return;
        playersByID.Remove(player.ID);
        playersByName.Remove(player.Name);
        OnPlayerRemoved.Raise(player);
    }

    public static Player? getPlayer(int id) => playersByID.GetValueOrDefault(id);
    public static Player? getPlayer(string? name) => name == null ? null : playersByName.GetValueOrDefault(name);
    public static Player? getPlayerByNameString(string? name) => getPlayer(name);

    /// <summary>The player that "p:" and a number stand for.</summary>
    public static Player? getPlayerByTargetString(string? target)
    {
        string[]? parts = target?.Split(':');
        return parts is { Length: > 1 } && int.TryParse(parts[1], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int id) ? getPlayer(id) : null;
    }

    public static IEnumerable<Player> AllPlayers() => playersByID.Values;
    public static Player[] GetPlayersInCell(string cell) => [.. playersByID.Values.Where(player => player.Frame == cell)];

    public static void ClearPlayers()
    {
        playersByID.Clear();
        playersByName.Clear();
    }

    public static void clearEntities()
    {
        ClearPlayers();
        mainPlayer = null;
    }

    public static void ClearStaticEvents()
    {
        OnPlayerAdded.Clear();
        OnPlayerRemoved.Clear();
    }
}
