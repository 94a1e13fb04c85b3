using System.Numerics;
using Everglow.Assets;
using Everglow.Engine.Physics;

namespace Everglow.Entities;

// What is drawn of it: its object, its avatar, its equipment.
public abstract partial class Entity
{
    EntityMovementUpdater? mover;
    bool isDisposed;

    /// <summary>The avatar is coloured by materials, for previews whose colours change all the time.</summary>
    public bool skipCompositeOnBuild;
    public bool hideFlame;
    public SceneObject? eGO;
    /// <summary>The avatar that is shown.</summary>
    public SceneObject? avtGO;
    public SceneObject? petGO;
    public RigidBody? body;
    public SceneObject? popup, auraPopUp;
    /// <summary>Moves monsters and NPCs; players have their own movement.</summary>
    public Walk? walk
    {
        get => field.OrNull();
        internal set;
    }
    public AvatarCustomization? customization;
    public Player.genders Gender;
    public Dictionary<EquipSpots, EquipItem>? equips;
    /// <summary>The archive and the template of an entity without equipment.</summary>
    public AssetBundleData? Bundle;
    public string? Linkage;
    public bool showHelm = true, showCloak, showPet;
    public Vector3 Scale = Vector3.One;
    public Vector3 startPosition;

    /// <summary>Called after each build of the avatar.</summary>
    public Signal AssetUpdated { get; } = new();
    /// <summary>Raised with the object when the avatar is ready.</summary>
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

    /// <summary>The six colours, or null while they are unknown.</summary>
    public EntityArmorColor? getArmorColors() => customization?.GetArmorColor();

    public SceneObject? getGameObject()
    {
        if (!eGO.IsAlive()) eGO = TargetString == "" ? null : Scenes.Find(TargetString);
        return eGO;
    }

    /// <summary>The layer on which clicks and hits find it.</summary>
    internal virtual int TouchLayer => Layers.Find("Entities");

    /// <summary>The object of the entity that a part belongs to. Its name is the target string.</summary>
    public static SceneObject? BodyOf(Transform? part)
    {
        while (part != null && !part.Object.Name.StartsWith("p:", StringComparison.Ordinal)
            && !part.Object.Name.StartsWith("m:", StringComparison.Ordinal))
            part = part.Parent;
        return part?.Object;
    }

    public virtual void setGameObject(SceneObject g)
    {
        eGO = g;
        FixCameraFocus();
        Footprint.MakeTouchable();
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
    protected void LeavingScene() => leavingScene.Raise(this);

    public virtual void init() { }
    public virtual void Spawn() { }

    public virtual void Respawn()
    {
        fighter.Revive();
        figure.Revive();
        Revived.Raise(this);
    }

    /// <summary>Rebuilds the avatar from its equipment. The present one stays until the new one is ready.</summary>
    public void createAvatar() => figure.createAvatar();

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

    /// <summary>A body that stops at blockers and is moved by code only.</summary>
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

    /// <summary>Removes its scene object; the entity itself stays.</summary>
    public virtual void DestroyGameObject()
    {
        LeaveFight();
        if (eGO.IsAlive())
        {
            LeavingScene();
            eGO.Destroy();
        }
        avtGO?.Destroy();
        petGO?.Destroy();
        DropNameTag();
        (eGO, avtGO, petGO, walk, mover) = (null, null, null, null, null);
        hidden.Forget();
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
        LeavingScene();
        LeaveFight();
        petGO?.Destroy();
        if (avtGO.IsAlive() && avtGO.Transform.Parent?.Object != eGO) avtGO.Destroy();
        eGO?.Destroy();
        DropNameTag();
        OnDestroyed.Raise(this);
    }
}
