using System.Numerics;

namespace Everglow.Entities;

/// <summary>A monster or an NPC of the map.</summary>
public sealed partial class Monster : Entity
{
    readonly int id;
    Vector3? joinFootprint;

    /// <param name="mapID">Its number in the map; a preview uses the record's own.</param>
    public Monster(int mapID, Monbranch branch, bool isInGame)
    {
        type = EntType.Monster;
        (monMapID, ID, inGame, data) = (mapID, branch.MonID != 0 ? branch.MonID : branch.ID, isInGame, branch);
        Name = branch.strMonName ?? branch.Name ?? "";
        Subtitle = branch.strSubtitle ?? branch.Subtitle ?? "";
        (Level, HPMax, HP) = (branch.Level, branch.intHPMax, branch.intHPMax);
        (MaxRP, RP, ResourceColor) = (branch.intRPMax, branch.intRP, branch.intRPColor);
        (Frame, X, Y) = (branch.strFrame, branch.x, branch.y);
        startPosition = returnPosition;
        (reactionType, apopID, Bundle, Linkage) = (branch.reactionType, branch.apopID, branch.Bundle, branch.strLinkage);
        Enum.TryParse(branch.sRace, true, out race);
        if (Enum.TryParse<Element>(branch.strElement, true, out var kind)) element = kind;
        if (branch.pvpTeam is { } team) pvpTeam = (byte)team;
        Scale = branch.Scale == 0 ? Vector3.One : new Vector3((float)branch.Scale, (float)branch.Scale, 1);
        currentState = (State)branch.intState;
        if (currentState == State.Dead) HP = 0;
        direction = branch.direction;
        SetGender(branch.Gender);
        equips = branch.equippedItems;
        showCloak = true;
        customization = new()
        {
            SkinColor = branch.SkinColor, HairColor = branch.HairColor, EyeColor = branch.EyeColor,
            BaseColor = branch.BaseColor, TrimColor = branch.TrimColor, AccessoryColor = branch.AccessoryColor,
            HairID = branch.HairID, HairName = branch.HairName, HairBundle = branch.HairBundle,
        };
        if (Entity.mapHasGeometry && (branch.fx, branch.fy) != (0, 0)
            && (MathF.Abs(branch.fx - X) > 0.01f || MathF.Abs(branch.fy - Y) > 0.01f))
            joinFootprint = new(branch.fx, branch.fy, 0);
        ApplyReplicatedAuraOpacity(branch.auraOpacity);
        AuraIcons.Replace(branch.auraIcons);
        MetaData = $"Name:{Name} ID:{ID} MonMapID:{monMapID} Frame:{Frame} Linkage:{Linkage} Bundle:{Bundle?.ID}";
    }

    public Monbranch data { get; }

    /// <summary>Its number in the map, used by messages. Those below zero exist for one visit to the cell only.</summary>
    public int monMapID
    {
        get => id;
        private init
        {
            id = value;
            TargetString = "m:" + value.ToString();
        }
    }

    public int HPMax { get; }
    public override int MaxHP => HPMax;
    public Element element { get; }
    public int DPS => data.wDPS;
    public string? Behave => data.strBehave;
    public bool isAgro => data.bRed == 1;
    public bool DisableHitFlash => data.DisableHitFlash;
    public bool NoTurn => data.NoTurn;
    public bool NoMove => data.NoMove;
    public bool StaffOnly => data.Staff;
    protected override bool KeepsFacing => data is { NoTurn: true };

    /// <summary>Whether a hit may interrupt its animation.</summary>
    public bool allowHitInterrupt, noHitInterrupt;
    /// <summary>Shows the reward for its death, as soon as it dies.</summary>
    public Action? rewardPlayer;

    /// <summary>Raised when a monster that existed for this visit to the cell only is removed.</summary>
    public static Signal<Monster> Gone { get; } = new();
    /// <summary>Whether this client's player may see it.</summary>
    public static Func<Monster, bool> IsForPlayer { get; set; } = static _ => true;

    /// <summary>Its post, where it returns when it gives up a fight.</summary>
    public Vector3 returnPosition => new(data.x, data.y, 0);
    /// <summary>Whether it runs back to its post; nothing can hit it then.</summary>
    public bool isLeashing
    {
        get;
        private set
        {
            field = value;
            updateNameColor();
        }
    }

    /// <summary>Makes it appear where the map places it.</summary>
    public void spawnMonster()
    {
        if (IsForPlayer(this)) figure.Appear();
    }

    public override void init()
    {
        if (!eGO.IsAlive())
        {
            eGO = new SceneObject(TargetString, Landmarks.Entities.Transform);
            eGO.Add<Engine.Graphics.SortingGroup>();
            Placed.Raise(this);
            eGO.Add<Targetable>();
            eGO.Transform.Position = startPosition;
        }
        if (inGame && eGO.Get<Walk>() == null)
        {
            walk = eGO.Add<Walk>();
            walk.SetBaseScale(Scale);
        }
        BeTouchable();
        direction = direction;
        createNameTag();
    }

    /// <summary>A dead one lies in nobody's way.</summary>
    internal override int TouchLayer => currentState == State.Dead ? Layers.Find("Ignore Raycast") : base.TouchLayer;

    void BeTouchable()
    {
        if (!eGO.IsAlive()) return;
        eGO.Layer = TouchLayer;
        Footprint.MakeTouchable();
    }

    public override void setGameObject(SceneObject g)
    {
        base.setGameObject(g);
        g.Transform.Position = startPosition;
        auraPopUp = g.Find("AuraAttach") ?? g.Find("AuraPopUp") ?? MakePlace("AuraPopUp", new(-4.5f, 7, 0));
        // Damage numbers start at the height of its name, however small it is.
        popup = g.Find("PopUp") ?? MakePlace("PopUp", new(0.18f, g.Find("NameAttach")?.Transform.Position.Y ?? 8.3f, 0));
    }

    SceneObject MakePlace(string name, Vector3 at)
    {
        var place = new SceneObject(name, eGO!.Transform);
        place.Transform.Position = at;
        return place;
    }

    public override void Spawn()
    {
        setActive(true);
        if (!eGO.IsAlive()) return;
        if (!IsHumanoid())
        {
            eGO.Transform.Scale = new(Scale.X * (eGO.Transform.Scale.X < 0 ? -1 : 1), Scale.Y, 1);
            eGO.Transform.Position = startPosition;
            init();
        }
        figure.Animate();
        SnapToJoinFootprint();
        if (currentState == State.Dead && monMapID < 0) Vanish();
    }

    /// <summary>Removes a monster that existed for this visit to the cell only.</summary>
    internal void Vanish()
    {
        Gone.Raise(this);
        DestroyGameObject();
        Dispose();
    }

    internal void OnFallen()
    {
        var reward = rewardPlayer;
        rewardPlayer = null;
        reward?.Invoke();
        BeTouchable();
    }

    /// <summary>On maps with geometry its feet are exactly where the server has them.</summary>
    internal void SnapToJoinFootprint()
    {
        if (joinFootprint is not { } feet || !eGO.IsAlive()) return;
        var way = feet - GetFootprintLocalPosition();
        eGO.Transform.Position += way with { Z = 0 };
        joinFootprint = null;
    }

    public override void CatchUp(State now)
    {
        if (now != State.Dead && IsDefeated) Live();
        isLeashing = false;
        base.CatchUp(now);
    }

    void Live()
    {
        currentState = State.Alive;
        revived = News.Next();
        ClearAuras();
        mainPlayer?.targetDead(this);
        (HP, isLeashing, damageTickets, isStunned, isRooted) = (MaxHP, false, 0, false, false);
        (killEvent, hasDied, rewardPlayer, deathPosition) = (false, false, null, null);
    }

    /// <summary>Its figure will appear there.</summary>
    void PutAtPost()
    {
        startPosition = returnPosition;
        storePosition(startPosition.X, startPosition.Y);
    }

    /// <summary>Comes back to life at its post.</summary>
    public override void Respawn()
    {
        Live();
        PutAtPost();
        if (!inSameFrame()) return;
        if (!eGO.IsAlive())
        {
            spawnMonster();
            return;
        }
        BeTouchable();
        walk?.StopWalking();
        eGO.Transform.Position = startPosition;
        resetAlpha();
        setActive(true);
        base.Respawn();
        ChangeDirection();
    }

    /// <summary>A monster that runs back to its post cannot stay a target.</summary>
    public void SetLeashState(bool leashing)
    {
        if (isLeashing == leashing) return;
        isLeashing = leashing;
        if (!leashing) return;
        mainPlayer?.targetDead(this);
        fighter.ShowHits();
    }

    /// <summary>Walks back to its post.</summary>
    public void moveBack()
    {
        if (inSameFrame() && walk is { } legs)
        {
            legs.shouldFacePlayer = false;
            legs.walkTo(returnPosition, Walk.CellWalkSpeed);
        }
        else PutAtPost();
        // One that cannot walk, or is not shown, is there already.
        if (walk is not { isWalking: true }) SetLeashState(false);
    }
}
