using System.Numerics;
using Everglow.Assets;
using Everglow.Audio;
using Everglow.Ui;

namespace Everglow.Entities;

public enum PortraitFrameId { Default, Tier0, Tier1, Tier2, Tier3 }

/// <summary>A player, this one or another.</summary>
public sealed partial class Player : Entity
{
    public enum genders { Male, Female }

    public int AccessLevel
    {
        get;
        set
        {
            field = value;
            if (isMainPlayer) AccessChanged.Raise();
        }
    }
    public int UpgradeDays;
    public bool Founder;
    public string? className;
    public PortraitFrameId portraitFrame;
    /// <summary>The archive of the class's particle effects.</summary>
    public AssetBundleData? classBundle;
    public PlayerStats Stats = new();
    public playerFactions Factions { get; } = new();
    /// <summary>The skill that keeps hitting entities that come near, and its range.</summary>
    public Routine? channel;
    public int skillStreamType;

    AssetBundleLoader? classBundleLoader;
    /// <summary>The archive with the effects of its class, once it is loaded.</summary>
    public Archive? ClassArchive => classBundleLoader?.Bundle;
    /// <summary>Whether the effects of the class are loaded; skills wait for them.</summary>
    public bool isClassBundleReady { get; private set; } = true;
    public bool classBundleFailed { get; private set; }
    public bool isAFK;
    public string? Title
    {
        get;
        set
        {
            field = value;
            RefreshNameplate();
        }
    }

    /// <summary>Raised when this client's player gets health and energy back.</summary>
    public static Signal Restored { get; } = new();
    /// <summary>Raised when the effects of a class are loaded, and when no player uses them any more.</summary>
    public static Signal<AssetBundleLoader> ClassBundleLoaded { get; } = new();
    public static Signal<AssetBundleLoader> ClassBundleReleased { get; } = new();
    public Signal OnStateChanged { get; } = new();
    public Signal<int> OnLevelUpdated { get; } = new();
    /// <summary>Any player has reached a new level.</summary>
    public static Signal<Player> LevelGained { get; } = new();
    public Signal OnStatsUpdated { get; } = new();
    /// <summary>Any player has put something on or taken it off; a class too.</summary>
    public static Signal<Player> Dressed { get; } = new();

    public Player(ComUserData user)
    {
        type = EntType.Player;
        SetUserData(user);
        addPlayer(this);
    }

    /// <summary>A copy for a portrait or a preview; the world does not know it.</summary>
    public Player(Player p, Dictionary<EquipSpots, EquipItem> inv, Transform? pGo = null)
    {
        type = EntType.Player;
        (Gender, ID, Name) = (p.Gender, p.ID, p.Name);
        customization = p.customization == null ? null : new(p.customization);
        (equips, showHelm, showCloak, inGame) = (inv, true, true, false);
        if (pGo != null) eGO = new SceneObject(TargetString + "(Clone)", pGo);
    }

    public static Player? Main => mainPlayer;

    /// <summary>Raised when the client's player has another access level, or is another one.</summary>
    public static Signal AccessChanged { get; } = new();

    public override int ID
    {
        get => base.ID;
        set
        {
            base.ID = value;
            if (TargetString == "") TargetString = "p:" + value.ToString();
        }
    }

    public override string ShownName => PlayerNames.Shown(Name);
    public override int MaxHP => Stats.MaxHP;
    protected override int ShownHP
    {
        get => Stats.HP;
        set => Stats.HP = value;
    }

    public static void createMainPlayer(ComUserData user)
    {
        mainPlayer = new Player(user);
        AccessChanged.Raise();
    }

    /// <summary>Takes over what the server says about the character.</summary>
    public void SetUserData(ComUserData d)
    {
        (ID, Name, customization, Level) = (d.uid, d.Name ?? "", d.customization, d.intLevel);
        SetGender(d.strGender);
        (AccessLevel, pvpTeam, UpgradeDays, Founder) = (d.intAccessLevel, (byte)d.pvpTeam, d.iUpgDays, d.isFounder);
        CatchUp((State)d.intState);
        MaxRP = d.intRPMax;
        RP = d.intRP;
        ResourceColor = d.intRPColor;
        ResourceStart = d.intRP;
        Threshold = d.intThreshold;
        ThresholdColor = d.intThresholdColor;
        Stats = new() { sta = d.stats, MaxHP = d.intHPMax };
        HP = d.intHP;
        PendingHP = d.PendingHP;
        ApplyStats(null);
        showHelm = d.showHelm;
        showCloak = d.showCloak;
        portraitFrame = (PortraitFrameId)d.portraitPref;
        equips = d.eqp;
        className = d.sClass;
        ChangeClassBundle(Class?.ClassParticleBundle);
        (Frame, Pad, X, Y, Title) = (d.strFrame, d.strPad, d.x, d.y, d.Title);
        ApplyReplicatedMonTransform(d.monTransformBundle, d.monTransformLinkage, d.monTransformScale, d.monTransformButtonIcon,
            d.monTransformButtonApopID);
        ApplyReplicatedAuraOpacity(d.auraOpacity);
        AuraIcons.Replace(d.auraIcons);
        RefreshNameplate();
        MetaData = $"Name:{Name} ID:{ID} Frame:{Frame} Linkage:{Linkage} Bundle:{Bundle?.ID}";
    }

    public void ApplyStats(TotalStats? s)
    {
        if (s != null) Stats.sta = s;
        if (isMainPlayer) moveUpdater?.ApplyCellSpeed();
        OnStatsUpdated.Raise();
    }

    /// <summary>Whether this client's player is dead, or something fills his screen, so that no window may open by itself.</summary>
    public static bool IsOutOfPlay => mainPlayer is { currentState: State.Dead } || GameHold.IsScreenTaken;

    /// <summary>Whether the player may travel; tells the player why not.</summary>
    public bool canChangeMaps()
    {
        if (currentState == State.Combat || isCharging)
        {
            const string Why = "You can not change maps while in combat!";
            ChatLines.Warn(Why);
            UINotify.ShowError(Why);                   // in a fight nobody reads the chat
            return false;
        }
        if (currentState != State.Dead) return true;
        UIMessageBox.Show("Map", "You can not change maps while dead.");
        return false;
    }

    public void Regen(int hp, int rp)
    {
        (HP, RP) = (hp, rp);
        if (isMainPlayer) Restored.Raise();
    }

    /// <summary>Releases the effects of the old class and takes those of a new one.</summary>
    public void ChangeClassBundle(AssetBundleData? next)
    {
        bool isOther = classBundle?.Filename != next?.Filename;
        if (isOther) ReleaseClassBundle();
        classBundle = next;
        if ((isOther || classBundleFailed) && eGO.IsAlive()) AcquireClassBundle();
    }

    public override void DestroyGameObject()
    {
        ReleaseClassBundle();
        base.DestroyGameObject();
    }

    /// <summary>Loads the effects of the class.</summary>
    public async void AcquireClassBundle()
    {
        if (classBundleLoader != null) return;
        (isClassBundleReady, classBundleFailed) = (classBundle == null, false);
        if (classBundle == null) return;
        var loader = classBundleLoader = new(classBundle);
        bool isThere = await loader.LoadAsync();
        if (loader != classBundleLoader) return;
        if (isThere) ClassBundleLoaded.Raise(loader);
        else
        {
            loader.Dispose();
            classBundleLoader = null;
        }
        (isClassBundleReady, classBundleFailed) = (isThere, !isThere);
    }

    public void ReleaseClassBundle()
    {
        if (classBundleLoader is not { } loader) return;
        classBundleLoader = null;
        loader.Dispose();
        (isClassBundleReady, classBundleFailed) = (classBundle == null, false);
        if (!AssetBundleManager.IsLoaded(loader.FullUrl)) ClassBundleReleased.Raise(loader);
    }

    public void resPlayer()
    {
        (hasDied, damageTickets) = (false, 0);
        revived = News.Next();
        changeState(State.Alive);
        Respawn();
        if (isMainPlayer) Restored.Raise();
    }

    public void changeState(State state)
    {
        if (state == State.Dead) Die(-1);
        else currentState = state;
        OnStateChanged.Raise();
    }

    public void LevelUp(int level, int hpMax, int exp, int expToLevel)
    {
        (Level, Stats.MaxHP) = (level, hpMax);
        ShownHP = Math.Min(HP, MaxHP);
        if (isMainPlayer)
        {
            if (myPlayerData.Info is { } info) (info.Exp, info.ExpToLevel) = (exp, expToLevel);
            PlayerInfo.RaiseMoneyUpdated();
            AudioManager.Play("SFX_Level_Up");
        }
        OnLevelUpdated.Raise(level);
        LevelGained.Raise(this);
        OnStatsUpdated.Raise();
    }

    /// <summary>Walks to a position, unless it is only a step away.</summary>
    public void WalkVector(float x, float y)
    {
        var place = new Vector2(x, y);
        if (Vector2.Distance(place, getPosition()) >= EntityMovementUpdater.minActualMoveDistance) WalkBy(place, place);
    }

    /// <summary>Walks to a position, however near, by way of a corner. A corner at the position itself is none.</summary>
    public void WalkBy(Vector2 corner, Vector2 place)
    {
        if (!MapTakesInput() || isStunned || moveUpdater is not { } mover) return;
        mover.CancelCharge(true);
        if (corner == place) mover.targetPosition = new(place, 0);
        else mover.GoRound(new(corner, 0), new(place, 0));
        if (!isDirectionBlocked) direction = corner.X >= getPosition().X ? Direction.Right : Direction.Left;
    }

    /// <summary>Handles a report about another player's movement.</summary>
    public void WalkVector(ResponseMovement report)
    {
        if (eGO.IsAlive()) eGO.Get<RemoteMovementController>()?.UpdateRemote(report);
        else if (Frame == mainPlayer?.Frame && report.position is { } at) (X, Y, origX, origY) = (at.x, at.y, at.x, at.y);
    }

    /// <summary>Whoever arrives looks into the cell. The server tells nobody how he stands, so all have to agree on it.</summary>
    public void LookIntoCell()
    {
        const float Middle = 1;
        direction = X > Middle ? Direction.Left : Direction.Right;
    }

    /// <summary>"She" or "He", and the other forms for texts.</summary>
    public string SubjPro(bool capital) => Word(capital, Gender == genders.Female ? "She" : "He");
    public string ObjPro() => Gender == genders.Female ? "her" : "him";
    public string PossPro(bool capital) => Word(capital, Gender == genders.Female ? "Hers" : "His");
    public string SelfPro() => Gender == genders.Female ? "herself" : "himself";
    static string Word(bool capital, string word) => capital ? word : word.ToLowerInvariant();

    /// <summary>Puts the player into the scene.</summary>
    public override void init()
    {
        eGO = new SceneObject(TargetString, Landmarks.Entities.Transform) { Layer = Layers.Find(isMainPlayer ? "Player" : "Entities") };
        eGO.Add<Engine.Graphics.SortingGroup>();
        Placed.Raise(this);
        if (isMainPlayer)
        {
            eGO.Add<ClientMovementController>();
            Templates.Make("Prefab/OwnHero", eGO.Transform);
        }
        else eGO.Add<RemoteMovementController>();
        eGO.Add<Targetable>();
        var mover = eGO.Add<EntityMovementUpdater>();
        SetupPhysicsBody();
        (mover.player, mover.r_body) = (this, body);
        mover.ApplyCellSpeed();
        createPopUps(eGO.Transform);
        createNameTag();
        createAvatar();
        direction = direction;
    }

    /// <summary>Makes the places where numbers and the names of auras appear.</summary>
    void createPopUps(Transform body)
    {
        popup = new SceneObject("PopUp", body);
        popup.Transform.Position = PopUpPlace;
        auraPopUp = new SceneObject("AuraPopUp", body);
        auraPopUp.Transform.Position = new(-4.5f, 7, 0);
    }

    /// <summary>Lets the player walk through walls, or not.</summary>
    public void EnableCollider(bool v)
    {
        if (eGO.OrNull()?.GetBelow<Engine.Physics.Collider>(true) is { } collider) collider.Enabled = v;
    }

    public bool isMember() => UpgradeDays > 0;
    public bool isStaff() => AccessLevel > Access.Staff;
    public bool isDev() => hasAccess(Access.Staff);
    public bool hasAccess(int level) => AccessLevel >= level;
    public EntityMovementUpdater? eMover => moveUpdater;

    protected override void Dispose(bool disposing)
    {
        X = Y = origX = origY = 0;
        ReleaseClassBundle();
        removePlayer(this);
        base.Dispose(disposing);
    }
}
