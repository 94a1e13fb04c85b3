using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Photos;

/// <summary>Copies of the player's hero and of his pet. They take the places of both as soon as the hero's copy is dressed.</summary>
public sealed class PhotoStandIns : Component
{
    [Required] public ScreenshotCloneController playerHandle = null!, petHandle = null!;

    Player? hero;
    SceneObject? pet;

    public bool IsReady { get; private set; }
    public EntityAnimationControl? PlayerAnimationControl => hero?.animation.OrNull();
    public Animator? PlayerAnimator => hero?.avt.OrNull()?.getAnimator();

    /// <summary>Raised when the copies have taken their places.</summary>
    public Signal Came { get; } = new();

    protected override void OnEnabled()
    {
        if (Entity.mainPlayer is not { eGO: { } body } player || !body.IsAlive()) return;
        CopyPet(player);
        // The pet has a copy of its own.
        var worn = new Dictionary<EquipSpots, EquipItem>(player.equips ?? []);
        worn.Remove(EquipSpots.Pet);
        hero = new(player, worn, body.Transform.Parent)
        {
            showHelm = player.showHelm, showCloak = player.showCloak, isMainPlayerStandIn = true, hideFlame = true,
        };
        (hero.eGO!.Transform.Position, hero.eGO.Transform.Scale) = (body.Transform.Position, body.Transform.Scale);
        hero.eGO.Add<SortingGroup>();
        hero.eGO.Add<ZOffset>();
        hero.OnGameObjectLoaded.Add(Come);
        hero.createAvatar();
    }

    void CopyPet(Player player)
    {
        if (player.petGO is not { } original || !original.IsAlive()) return;
        pet = original.Clone(Landmarks.Entities.Transform, false);
        pet.Name = original.Name + " (ScreenshotClone)";
        pet.Get<FollowerGameObject>()?.DestroyNow();
        pet.Get<PetMaterialFader>()?.DestroyNow();
        pet.Get<Walk>()?.DestroyNow();
        var sprites = new List<SpriteRenderer>();
        pet.GetAllBelow(sprites, true);
        // It may have been fading when it was copied.
        foreach (var sprite in sprites) sprite.Color = sprite.Color.WithAlpha(1);
    }

    void Come(SceneObject? _)
    {
        if (IsReady) return;
        IsReady = true;
        playerHandle.Take(hero!.eGO!);
        if (pet != null)
        {
            pet.IsActive = true;
            petHandle.Take(pet);
        }
        Came.Raise();
    }

    /// <summary>Shows or hides the copies with what moves them.</summary>
    public void Show(bool showsHero, bool showsPet)
    {
        if (!IsReady) return;
        hero!.eGO!.IsHidden = !showsHero;
        playerHandle.Show(showsHero);
        if (pet == null) return;
        pet.IsHidden = !showsPet;
        petHandle.Show(showsPet);
    }

    protected override void OnDisabled()
    {
        IsReady = false;
        hero?.Dispose();
        pet?.Destroy();
        (hero, pet) = (null, null);
    }
}
