using System.Numerics;
using Everglow.Assets;

namespace Everglow.Entities;

/// <summary>Anything in the world that can be targeted.</summary>
public abstract partial class Entity : IDisposable
{
    public enum State { Dead, Alive, Combat }
    public enum EntType { Player, Monster }
    public enum Direction { Left, Right }
    /// <summary>The last one has no name.</summary>
    public enum Race { None, Human, Orc, Dragonkin, Undead, Chaos, Elemental, Seventh }
    public enum Element { None, Fire, Metal, Earth, Water, Ice, Darkness, Light, Energy, Wind }
    public enum ReactionType { neutral, Hostile, Friendly, pvpA, pvpB, NonInteractive }

    /// <summary>The scale of distances between entities.</summary>
    public const float ScaleFactor = 0.8f;

    [field: PerVisit] public static MyPlayerData myPlayerData { get; set; } = new();
    /// <summary>The player of this client.</summary>
    public static Player? mainPlayer { get; protected set; }
    public static Dictionary<int, Player> playersByID { get; } = [];
    public static Dictionary<string, Player> playersByName { get; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Finds an entity by its target string ("p:7", "m:3"); the map knows its own entities.</summary>
    public static Func<string?, Entity?> Nearby { get; set; } = static _ => null;
    /// <summary>Whether the player may move and use the map.</summary>
    public static Func<bool> MapTakesInput { get; set; } = static () => false;
    /// <summary>Whether the server has the geometry of the map, and therefore needs the position of feet.</summary>
    [PerVisit] public static bool mapHasGeometry;

    public static Signal<Player> OnPlayerAdded { get; } = new();
    public static Signal<Player> OnPlayerRemoved { get; } = new();
    public static Signal<Entity> EnteredCombat { get; } = new();
    public static Signal<Entity> LeftCombat { get; } = new();
    /// <summary>Raised when an entity has died and its figure is gone.</summary>
    public static Signal<Entity> Killed { get; } = new();

    /// <summary>Raised when an entity begins to die.</summary>
    public static Signal<Entity> DeathStarted { get; } = new();
    /// <summary>Raised when an entity has come back to life and is shown.</summary>
    public static Signal<Entity> Revived { get; } = new();
    /// <summary>Raised when the scene object of an entity has been made.</summary>
    public static Signal<Entity> Placed { get; } = new();
    /// <summary>Raised before the object of an entity is removed.</summary>
    public static Signal<Entity> Vanishing { get; } = new();
    /// <summary>Raised with the new target of this client's player.</summary>
    public static Signal<Entity?> PlayerTargetSet { get; } = new();

    /// <summary>Make what other areas do for an entity; the figure and the fighter of each one are parts of it.</summary>
    public static Func<Entity, IFigure> MakeFigure { get; set; } = null!;
    public static Func<Entity, IFighter> MakeFighter { get; set; } = null!;

    static Entity() => Visit.AtEnd(static () =>
    {
        clearEntities();
        ClearStaticEvents();
    });

    readonly List<object> parts = [];
    State state = State.Alive;
    int rp, newestHP;
    long newsOfHP, newsOfRP;
    Direction facing = Direction.Right;
    Entity? aim;

    public virtual string Name { get; set; } = "";
    /// <summary>The name as it stands on the screen.</summary>
    public virtual string ShownName => Name;
    public virtual int ID { get; set; }
    public virtual int Level { get; set; }
    public string Subtitle = "";
    /// <summary>A text for developers.</summary>
    public string MetaData = "";
    /// <summary>Its target string in messages ("p:7", "m:3"), and the name of its object.</summary>
    public string TargetString { get; protected set; } = "";
    public EntType type { get; protected init; }
    /// <summary>The cell that it is in, and the pad where it appeared.</summary>
    public string? Frame, Pad;
    public float X, Y, origX, origY;
    public bool gotoPositionPending;
    public byte pvpTeam;
    /// <summary>The apop (dialog) that a click opens; -1 for none.</summary>
    public int apopID = -1;
    public ReactionType reactionType;
    public Race race;
    /// <summary>Whether it lives in the world; previews do not.</summary>
    public bool inGame = true;
    public bool isMainPlayerStandIn;
    public bool isMovementBlocked, isDirectionBlocked, isDashing;
    /// <summary>Set by hits and spells, until the server says otherwise.</summary>
    public bool isStunned, isRooted;
    /// <summary>The number of hits that have been announced but not shown yet.</summary>
    public int damageTickets;
    int pendingSent, pendingShown;
    /// <summary>When the server told that it has come back to life; earlier hits were on its last life.</summary>
    internal long revived;
    public int ResourceColor, ResourceStart, ThresholdColor;
    public float Threshold;
    public int MaxRP { get; set; }
    public int RP
    {
        get => rp;
        set => TakeRP(value, News.Next());
    }

    /// <summary>Raised when the target of this client's player changes.</summary>
    public Signal targetChanged { get; } = new();

    /// <summary>A dead entity can only come back to life.</summary>
    public State currentState
    {
        get => state;
        set
        {
            var old = state;
            if (value != State.Alive && old == State.Dead) return;
            state = value;
            updateNameColor();
            fighter.TakeState(old);
            if (old == State.Combat == (value == State.Combat)) return;
            if (value == State.Combat) EnteredCombat.Raise(this);
            else LeftCombat.Raise(this);
        }
    }

    /// <summary>
    /// Takes over the state of somebody whom this client has not watched all the time: the dead may have
    /// come back to life, and no stun lasts that long.
    /// </summary>
    public virtual void CatchUp(State now)
    {
        if (!isMainPlayer) (isStunned, isRooted) = (false, false);
        // The dead cannot begin to fight.
        if (state == State.Dead && now == State.Combat) currentState = State.Alive;
        currentState = now;
    }

    public virtual int MaxHP => 0;
    public int HP
    {
        get => ShownHP;
        set
        {
            TakeHP(value, News.Next());
            ShownHP = newestHP;
        }
    }

    protected virtual int ShownHP
    {
        get;
        set => field = Math.Max(0, Math.Min(value, MaxHP));
    }

    void TakeHP(int left, long told)
    {
        if (told >= newsOfHP) (newestHP, newsOfHP) = (left, told);
    }

    /// <summary>Its energy, as the server told it then.</summary>
    internal void TakeRP(int left, long told)
    {
        if (told >= newsOfRP) (rp, newsOfRP) = (left, told);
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

    /// <summary>The health that it will still get, such as from a healing that takes a while.</summary>
    public int PendingHP
    {
        get => damageTickets > 0 ? pendingShown : pendingShown = pendingSent;
        set => pendingSent = value;
    }

    /// <summary>Whether it is neither stunned nor dead.</summary>
    public bool CanFight => !isStunned && currentState != State.Dead;

    /// <summary>Whether it cannot walk by itself.</summary>
    public bool IsHeld => isDashing || isMovementBlocked || isStunned || isRooted || hasDied;
    /// <summary>Whether it never turns.</summary>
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

    /// <summary>Data that another area keeps for this entity, made when it is first asked for.</summary>
    public T Part<T>(Func<Entity, T> make) where T : class
    {
        foreach (object part in parts)
            if (part is T found) return found;
        var made = make(this);
        parts.Add(made);
        return made;
    }

    internal IFigure figure => Part(MakeFigure);
    internal IFighter fighter => Part(MakeFighter);

    /// <summary>Shows the monster shape that an entity took before this client saw it.</summary>
    public void ApplyReplicatedMonTransform(AssetBundleData? bundle, string? linkage, float? scale, string? buttonIcon, int? buttonApopID)
    {
        bool hasShape = bundle != null && !string.IsNullOrEmpty(linkage) && scale > 0;
        figure.TakeShape(hasShape ? new(bundle!, linkage!, buttonIcon, buttonApopID ?? 0) : null, scale ?? 1);
    }

    public bool isMainPlayer => this == mainPlayer;
    public bool isPlayer => type == EntType.Player;
    public bool isHostile => reactionType == ReactionType.Hostile;
    /// <summary>Whether this client's player may fight it: an enemy, or a player of another team.</summary>
    public bool IsOpponent => isHostile || isPlayer && pvpTeam != mainPlayer?.pvpTeam;
    public bool inSameFrame() => isMainPlayer || Frame == mainPlayer?.Frame;

    /// <summary>The offset from this client's player, positive in the direction that the player faces.</summary>
    public Vector3 Heading
    {
        get
        {
            if (getGameObject() is not { } own || mainPlayer?.getGameObject() is not { } viewer) return new(float.NegativeInfinity);
            var way = own.Transform.WorldPosition - viewer.Transform.WorldPosition;
            return viewer.Transform.Scale.X > 0 ? way : -way;
        }
    }

    /// <summary>Sorts those in front before those behind, and near before far.</summary>
    public static int compareDistance(Entity a, Entity b)
    {
        var (ha, hb) = (a.Heading, b.Heading);
        if (ha.X < 0 && hb.X >= 0) return 1;
        if (hb.X < 0 && ha.X >= 0) return -1;
        return ha.Length().CompareTo(hb.Length());
    }

    public static void addPlayer(Player player)
    {
        if (playersByID.TryGetValue(player.ID, out var known) && known != player && known.Name != player.Name)
            playersByName.Remove(known.Name);
        playersByID[player.ID] = player;
        playersByName[player.Name] = player;
        OnPlayerAdded.Raise(player);
    }

    /// <summary>Does nothing if another object has replaced this player meanwhile.</summary>
    public static void removePlayer(Player player)
    {
        if (playersByID.GetValueOrDefault(player.ID) != player) return;
        playersByID.Remove(player.ID);
        if (playersByName.GetValueOrDefault(player.Name) == player) playersByName.Remove(player.Name);
        OnPlayerRemoved.Raise(player);
    }

    public static Player? getPlayer(int id) => playersByID.GetValueOrDefault(id);
    public static Player? getPlayer(string? name) => name == null ? null : playersByName.GetValueOrDefault(name);
    public static Player? getPlayerByNameString(string? name) => getPlayer(name);

    /// <summary>Finds the player of a target string such as "p:7".</summary>
    public static Player? getPlayerByTargetString(string? target)
    {
        string[]? parts = target?.Split(':');
        return parts is { Length: > 1 } && int.TryParse(parts[1], NumberStyles.AllowLeadingSign, null, out int id) ? getPlayer(id) : null;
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
        mainPlayer?.ReleaseClassBundle();
        mainPlayer = null;
    }

    public static void ClearStaticEvents()
    {
        OnPlayerAdded.Clear();
        OnPlayerRemoved.Clear();
    }
}
