/*
 * Takes a pet from loading to following. setupPet removes the former pet, places the new one where
 * FreeSpot finds room, sets its layers and hands the owner's data to its FollowerGameObject, which
 * moves it from then on. Visibility is decided separately from the settings, and retargetPet
 * switches the follower to the figure's attachment point once there is a figure.
 */
using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Settings;

namespace Everglow.Figures;

// The pet, which stands beside the figure and follows it.
public sealed partial class HumanoidAvatar
{
    static SceneObject? FindExistingPet(string name) => Landmarks.Entities.Find(name) ?? Scenes.Find(name);

    /// <summary>Places a pet beside the figure and lets it follow.</summary>
    public void setupPet(SceneObject? pet, Vector3? scale = null, Vector2? offset = null)
    {
        if (pet == null || character == null) return;
        string name = "Pet:" + character.TargetString;
        if (character.petGO.IsAlive() && character.petGO != pet) character.petGO.Destroy();
        if (character.isMainPlayer && FindExistingPet(name) is { } former && former != pet) former.Destroy();
        character.petGO = pet;
        // The name is given after the search for a former pet; otherwise the search could find the
        // new one and leave the old one standing.
        pet.Name = name;
        ParticleDisablerOnMapSwitch.AttachTo(pet);

        var attach = CC?.PetAttach;
        var at = attach?.Transform.WorldPosition ?? pet.Transform.WorldPosition;
        if (offset is { } away && away.LengthSquared() >= 1e-10f)
        {
            var size = character.eGO?.Transform.WorldScale ?? Vector3.One;
            float side = character.direction == Entity.Direction.Left ? 1 : -1;
            at += new Vector3(side * MathF.Abs(size.X) * away.X, MathF.Abs(size.Y) * away.Y, 0);
        }
        var owner = character.eGO?.Transform.WorldPosition ?? at;
        pet.Transform.WorldPosition = new(FreeSpot(new(owner.X, owner.Y), new(at.X - owner.X, at.Y - owner.Y)), at.Z);
        pet.Transform.Scale = scale ?? Vector3.One;
        Util.SetLayerRecursively(pet, 9);
        // This must follow the call above, which would overwrite the layers set here on objects
        // with colliders.
        SetPressable(pet);
        int speed = character.moveUpdater?.moveSpeed ?? EntityMovementUpdater.cellSpeed;
        var walk = pet.Get<Walk>();
        if (walk != null) walk.speed = speed;
        if (pet.Get<FollowerGameObject>() is { } follower)
        {
            (follower.target, follower.ScanEnabled) = (attach ?? character.eGO, true);
            if (offset is { } given) follower.offset = given;
            follower.FollowEmu = character.moveUpdater ?? follower.FollowEmu;
            follower.SetFader(pet.Get<PetMaterialFader>() ?? pet.Add<PetMaterialFader>());
        }
        ApplyPetVisibilitySetting(pet);
    }

    public void ApplyPetVisibilitySetting(SceneObject? pet)
    {
        if (pet == null || character == null) return;
        // If the character is not the registered player of its ID, the pet is inactive whatever
        // the settings say.
        pet.IsActive = IsRegistered(character)
            && (character.isMainPlayer ? SettingsManager.ShowPet
                : SettingsManager.ShowOtherPets && !Entity.myPlayerData.IsOtherPlayerPetHidden(character.Name));
    }

    void retargetPet()
    {
        // A pet that was set up before the figure existed got eGO as its target; ShowChar calls
        // this to correct that.
        if (CC != null && character?.petGO.OrNull()?.Get<FollowerGameObject>() is { } follower)
            follower.target = CC.PetAttach ?? character.eGO;
    }

    /// <summary>Nothing of a pet is in the way of a press, but what has a script for one takes it.</summary>
    static void SetPressable(SceneObject root)
    {
        var all = new List<Collider>();
        root.GetAllBelow(all, true);
        foreach (var collider in all)
            collider.Object.Layer =
                Layers.Find(collider.Object.Get<ActionState>() is { interactionType: ActionStateInteractionTypes.OnClick } ? "FakeUI"
                    : "Ignore Raycast");
    }

    /// <summary>A position that no wall separates from the owner; if there is none, the owner's own.</summary>
    static Vector2 FreeSpot(Vector2 owner, Vector2 offset)
    {
        // Tries the wanted height at the wanted side first, then the owner's own height on that
        // side, then on the opposite side. The first result must also pass the final test, or the
        // owner's position is used.
        var spot = Probe(owner + new Vector2(offset.X, 0), new(0, offset.Y));
        if (offset.X != 0) spot ??= Probe(owner, new(offset.X, 0)) ?? Probe(owner, new(-offset.X, 0));
        return spot is { } found && !Blockers.Cover(found) && !Blockers.InWay(owner, found) ? found : owner;
    }

    static Vector2? Probe(Vector2 from, Vector2 way)
    {
        float length = way.Length();
        if (length <= 0) return null;
        // Stops 0.25 short of a wall: for a length of 3 and a share of 0.5, 1.25 is free. A share
        // of 0.05 leaves less than nothing, so the probe fails.
        float free = Blockers.InWay(from, from + way, out _, out float share) ? share * length - 0.25f : length;
        return free <= 0 ? null : from + way / length * free;
    }
}
