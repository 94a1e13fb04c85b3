using System.Numerics;
using Everglow.Assets;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Figures;
using Everglow.World;

namespace Everglow.Entities;

// What the player sees of it: its object, its avatar, what it wears.
public abstract partial class Entity
{
    EntityMovementUpdater? mover;
    HumanoidAvatar? nextAvatar;
    bool isDisposed;

    /// <summary>The avatar is coloured by materials, for previews whose colours change all the time.</summary>
    public bool skipCompositeOnBuild;
    public bool hideFlame;
    public SceneObject? eGO;
    public Avatar? avt;
    public SceneObject? avtGO;
    public SceneObject? petGO;
    public RigidBody? body;
    public SceneObject? popup, auraPopUp;
    public EntityAnimationControl? animation;
    /// <summary>What moves monsters; players walk by themselves.</summary>
    public Walk? walk => animation.OrNull()?.walk.OrNull();
    public AvatarCustomization? customization;
    public Player.genders Gender;
    public Dictionary<EquipSpots, EquipItem>? equips;
    /// <summary>The archive and the template of somebody who wears nothing.</summary>
    public AssetBundleData? Bundle;
    public string? Linkage;
    public bool showHelm = true, showCloak, showPet;
    public Vector3 Scale = Vector3.One;
    public Vector3 startPosition;

    /// <summary>Called after each build of the avatar.</summary>
    public Signal AssetUpdated { get; } = new();
    /// <summary>Called with number and object when the looks are ready.</summary>
    public Signal<SceneObject?> OnGameObjectLoaded { get; } = new();
    public Signal<Entity> leavingScene { get; } = new();
    public Signal<Entity> OnDestroyed { get; } = new();

    public EntityMovementUpdater? moveUpdater => mover.OrNull() ?? (mover = eGO.OrNull()?.Get<EntityMovementUpdater>());
    public bool IsSpawned => getGameObject().IsAlive();
    public bool IsHumanoid() => equips is { Count: > 0 };

    public EquipItem? GetEquipItem(EquipSpots spot) => equips?.GetValueOrDefault(spot);
    public EquipItem? Helm => GetEquipItem(EquipSpots.Head);
    public EquipItem? Armor => GetEquipItem(EquipSpots.Armor);
    public EquipItem? Class => GetEquipItem(EquipSpots.Class);
    public EquipItem? Weapon => GetEquipItem(EquipSpots.Weapon);
    public EquipItem? Back => GetEquipItem(EquipSpots.Back);
    public EquipItem? Pet => GetEquipItem(EquipSpots.Pet);

    public void SetGender(string? gender) => Gender = gender == "M" ? Player.genders.Male : Player.genders.Female;
    public string GetGenderString() => Gender == Player.genders.Female ? "F" : "M";

    /// <summary>The six colours, or none while the looks are unknown.</summary>
    public EntityArmorColor? getArmorColors() => customization?.GetArmorColor();

    public SceneObject? getGameObject()
    {
        if (!eGO.IsAlive()) eGO = TargetString == "" ? null : Scenes.Find(TargetString);
        return eGO;
    }

    public virtual void setGameObject(SceneObject g)
    {
        eGO = g;
        FixCameraFocus();
        MakeFootprintTouchable();
        moveUpdater?.setDirection(direction);
    }

    void FixCameraFocus()
    {
        if (eGO?.Find("CameraFocus") is { } focus) focus.Layer = Layers.Find("Ignore Raycast");
    }

    public bool isNewDirection() => eGO.IsAlive() && (direction == Direction.Left ? eGO.Transform.Scale.X > 0 : eGO.Transform.Scale.X < 0);

    public void ChangeDirection()
    {
        if (isNewDirection()) eGO!.Transform.Scale = new(-eGO.Transform.Scale.X, eGO.Transform.Scale.Y, 1);
    }

    internal void RaiseLoaded() => OnGameObjectLoaded.Raise(eGO);
    protected void RaiseLeaving() => leavingScene.Raise(this);

    public virtual void init() { }
    public virtual void Spawn() { }
    /// <summary>Stands up from the dead.</summary>
    public virtual void Respawn() => animation.OrNull()?.Respawn();

    /// <summary>Builds the looks of a monster or of somebody who stands about.</summary>
    public void setupAvatar()
    {
        if (IsHumanoid())
        {
            if (eGO.IsAlive()) return;
            init();
            createAvatar();
            return;
        }
        if (Bundle == null)
        {
            Log.Error($"Bundle is null for {ID}:{Name}");
            return;
        }
        avtGO = new SceneObject("Avatar", Game.getEntityContainer().Transform);
        var made = avtGO.Add<prefabAvatar>();
        // Only now: the avatar has just taken the place that suits it on a figure.
        avtGO.Transform.Position = new(X, Y, 0);
        (avt, made.character, made.hideFlame) = (made, this, hideFlame);
        made.OnSetupComplete += _ =>
        {
            made.spawnEntity();
            if (AuraAlpha < 1) EnsureOpacityFader();
        };
        made.Init();
    }

    /// <summary>Whether its looks are being built.</summary>
    public bool IsDressing => nextAvatar.IsAlive() || avt.IsAlive() && avt.isLoading;

    /// <summary>Builds the looks of somebody who wears something, anew. What is seen now stays until then.</summary>
    public void createAvatar()
    {
        if (eGO == null) return;
        if (nextAvatar.IsAlive())
        {
            nextAvatar.ClearLoaders();
            nextAvatar.Object.DestroyNow();
        }
        bool isSeen = avt.IsAlive() && avt is HumanoidAvatar { IsShown: true };
        if (!isSeen && avtGO.IsAlive()) DestroyAsset();
        var place = new SceneObject("avatar", eGO.Transform);
        place.Transform.Position = new(0, 3.33f, 0);
        var made = place.Add<HumanoidAvatar>();
        if (isSeen) nextAvatar = made;
        else (avtGO, avt, nextAvatar) = (place, made, null);
        if (AuraAlpha < 1) EnsureOpacityFader();
        (made.character, made.hideFlame) = (this, hideFlame || isSeen);
        made.OnLoadError += _ =>
        {
            if (nextAvatar == made) place.Destroy();
        };
        made.OnSetupComplete += _ =>
        {
            MakeFootprintTouchable();
            (this as Monster)?.SnapToJoinFootprint();
            AssetUpdated.Raise();
            if (isMonTransformed) hideAvtRenderers();
            MarkOpacityDirty();
        };
        made.Init();
        if (!isPlayer) eGO.Transform.Position = startPosition;
    }

    /// <summary>Lets a figure that has just been dressed take the place of the one before.</summary>
    internal void Take(HumanoidAvatar figure)
    {
        if (figure != nextAvatar) return;
        var former = avtGO;
        DestroyAsset();
        // At once: nobody shall find its parts any more.
        former?.DestroyNow();
        (avt, avtGO, nextAvatar) = (figure, figure.Object, null);
        figure.hideFlame = hideFlame;
    }

    /// <summary>Blows and warnings on the ground reach somebody by his feet.</summary>
    void MakeFootprintTouchable()
    {
        if (FootprintRing?.Object is not { } ring) return;
        if (ring.Get<BoxCollider>() is not { } box)
        {
            box = ring.Add<BoxCollider>();
            if (ring.Get<SpriteRenderer>()?.Sprite is { } mark) box.Size = mark.Size;
        }
        box.IsTrigger = true;
        ring.Layer = Layers.Find("Entities");
    }

    public void DestroyAsset()
    {
        if (avt is HumanoidAvatar humanoid) humanoid.ClearLoaders();
        else if (avt is prefabAvatar template) template.CancelLoad();
        if (animation.IsAlive() && animation.Object == avtGO) animation = null;
        avtGO?.Destroy();
        (avt, hiddenAvatarRenderers) = (null, null);
    }

    /// <summary>Puts an item on. Under a borrowed shape the own clothes stay as they are.</summary>
    public void EquipItem(EquipItem item)
    {
        if (isMonTransformed) return;
        (equips ??= [])[item.EquipSpot] = item;
        if (item.EquipSpot == EquipSpots.Pet && avt is HumanoidAvatar { CC: not null } shown)
        {
            DropPet();
            // A figure that is only beginning loads it with everything else.
            if ((nextAvatar.OrNull() ?? shown) is { CC: not null } owner && item.Bundle != null && !string.IsNullOrEmpty(item.PrefabName)) owner.LoadPet(item);
            return;
        }
        if (eGO.IsAlive()) createAvatar();
    }

    /// <summary>Takes an item off.</summary>
    public void unequipItem(EquipSpots spot)
    {
        if (isMonTransformed) return;
        equips?.Remove(spot);
        if (spot == EquipSpots.Pet) DropPet();
        else if (eGO.IsAlive()) createAvatar();
    }

    void DropPet()
    {
        foreach (var figure in Figures) figure.DropPet();
        petGO?.Destroy();
        petGO = null;
    }

    /// <summary>The one that is seen, and the one that is being dressed to follow it.</summary>
    protected IEnumerable<HumanoidAvatar> Figures => new[] { avt.OrNull() as HumanoidAvatar, nextAvatar.OrNull() }.OfType<HumanoidAvatar>();

    public void ChangeGender(string? gender)
    {
        if (isMonTransformed) return;
        SetGender(gender);
        if (eGO.IsAlive()) createAvatar();
    }

    public void setLocalPosition(float x, float y, float z = 0)
    {
        if (eGO.IsAlive()) eGO.Transform.Position = new(x, y, 0);
    }

    public void setMapCellPosition(Transform pad)
    {
        if (!eGO.IsAlive()) return;
        eGO.Transform.WorldPosition = pad.WorldPosition with { Z = 0 };
        (X, Y) = (eGO.Transform.Position.X, eGO.Transform.Position.Y);
    }

    public void storePosition(float x, float y) => (X, Y) = (x, y);
    public Vector2 getPosition() => eGO.IsAlive() ? new(eGO.Transform.Position.X, eGO.Transform.Position.Y) : new(X, Y);

    public void StopWalking()
    {
        moveUpdater?.StopWalking(true);
        walk?.StopWalking();
    }

    public void ResetPosition()
    {
        StopWalking();
        X = Y = origX = origY = 0;
    }

    /// <summary>A body that blockers stop and nothing moves by itself.</summary>
    public void SetupPhysicsBody()
    {
        if (!eGO.IsAlive())
        {
            Log.Warning("Entity.SetupPhysicsBody: eGO is Null - Cannot setup body");
            return;
        }
        eGO.Add<CapsuleCollider>().Size = Vector2.One;
        body = eGO.Add<RigidBody>();
        (body.Kind, body.GravityScale, body.FreezeTurn, body.Damping) = (BodyKind.Dynamic, 0, true, 30);
    }

    /// <summary>Takes away what is seen of it; the entity itself stays.</summary>
    public virtual void DestroyGameObject()
    {
        LeaveFight();
        // One that waits for the next figure is still wanted.
        if (isMonTransformed) RemoveMonTransform(false, false);
        if (eGO.IsAlive())
        {
            RaiseLeaving();
            eGO.Destroy();
            Game.Instance?.RequestAssetCleanup();
        }
        (avt as prefabAvatar)?.CancelLoad();
        avtGO?.Destroy();
        petGO?.Destroy();
        DropNameTag();
        (eGO, avtGO, avt, nextAvatar, petGO, animation, hiddenRenderers, hiddenAvatarRenderers) = (null, null, null, null, null, null, null, null);
    }

    public void Dispose()
    {
        if (isDisposed) return;
        isDisposed = true;
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        RaiseLeaving();
        LeaveFight();
        petGO?.Destroy();
        (avt as prefabAvatar)?.CancelLoad();
        if (avtGO.IsAlive() && avtGO.Transform.Parent?.Object != eGO) avtGO.Destroy();
        eGO?.Destroy();
        DropNameTag();
        OnDestroyed.Raise(this);
        Game.Instance?.RequestAssetCleanup();
    }
}
