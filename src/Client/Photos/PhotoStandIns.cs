using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Photos;

/// <summary>Copies of the player's hero and of his pet. They take the places of both as soon as the hero's copy is dressed.</summary>
public sealed class PhotoStandIns : Component
{
    [Required] public ScreenshotCloneController CloneControllerObject = null!, PetControllerObject = null!;

    Player? screenshotClone;
    SceneObject? petClone;

    /// <summary>Whether the copies have taken the places of the hero and his pet.</summary>
    public bool hideRealPlayer { get; private set; }
    public EntityAnimationControl? PlayerAnimationControl => screenshotClone?.animation.OrNull();
    public Animator? PlayerAnimator => screenshotClone?.avt.OrNull()?.getAnimator();

    protected override void OnEnabled()
    {
        if (Entity.mainPlayer is not { eGO: { } body } player || !body.IsAlive()) return;
        CreatePetClone(player);
        CreatePlayerClone(player, body.Transform);
    }

    void CreatePlayerClone(Player player, Transform body)
    {
        // The pet has a copy of its own.
        var worn = new Dictionary<EquipSpots, EquipItem>(player.equips ?? []);
        worn.Remove(EquipSpots.Pet);
        screenshotClone = new(player, worn, body.Parent)
        {
            showHelm = player.showHelm, showCloak = player.showCloak, isMainPlayerStandIn = true, hideFlame = true,
        };
        var clone = screenshotClone.eGO!;
        (clone.Transform.Position, clone.Transform.Scale) = (body.Position, body.Scale);
        clone.Add<SortingGroup>();
        clone.Add<ZOffset>();
        screenshotClone.OnGameObjectLoaded.Add(RevealClonesAndHideReal);
        screenshotClone.createAvatar();
    }

    void CreatePetClone(Player player)
    {
        if (player.petGO is not { } original || !original.IsAlive()) return;
        petClone = original.Clone(Landmarks.Entities.Transform, false);
        petClone.Name = original.Name + " (ScreenshotClone)";
        petClone.Get<FollowerGameObject>()?.DestroyNow();
        petClone.Get<PetMaterialFader>()?.DestroyNow();
        petClone.Get<Walk>()?.DestroyNow();
        var sprites = new List<SpriteRenderer>();
        petClone.GetAllBelow(sprites, true);
        // It may have been fading when it was copied.
        foreach (var sprite in sprites) sprite.Color = sprite.Color.WithAlpha(1);
    }

    void RevealClonesAndHideReal(SceneObject? _)
    {
        if (hideRealPlayer) return;
        hideRealPlayer = true;
        CloneControllerObject.Take(screenshotClone!.eGO!);
        if (petClone == null) return;
        petClone.IsActive = true;
        PetControllerObject.Take(petClone);
    }

    /// <summary>Shows or hides the copies with what moves them.</summary>
    public void Show(bool showsHero, bool showsPet)
    {
        if (!hideRealPlayer) return;
        screenshotClone!.eGO!.IsHidden = !showsHero;
        CloneControllerObject.Show(showsHero);
        if (petClone == null) return;
        petClone.IsHidden = !showsPet;
        PetControllerObject.Show(showsPet);
    }

    protected override void OnDisabled()
    {
        hideRealPlayer = false;
        screenshotClone?.Dispose();
        petClone?.Destroy();
        (screenshotClone, petClone) = (null, null);
    }
}
