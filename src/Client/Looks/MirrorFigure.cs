using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Looks;

/// <summary>A living copy of a player, without weapon and pet.</summary>
/// <remarks>It stands in the world where this object lies on the screen, and a camera of its own draws it over the map.</remarks>
public sealed class MirrorFigure : Component
{
    const string Layer = "RenderTextures";

    /// <summary>How many units of the window one unit of the figure takes.</summary>
    public float holderScale = 130;

    SceneObject? stage;
    Player? clonePlayer;

    /// <summary>Raised each time after it has been dressed.</summary>
    public Signal Dressed { get; } = new();
    /// <summary>Raised when it cannot be built.</summary>
    public Signal Failed { get; } = new();

    public int HairID => clonePlayer?.customization?.HairID ?? 0;
    CustomizableCharacter? cloneCC => clonePlayer?.avt.OrNull() is HumanoidAvatar { IsShown: true } avatar ? avatar.CC : null;

    /// <summary>Copies a player. What the copy wears and how it looks is its own.</summary>
    public void Show(Player player)
    {
        var worn = new Dictionary<EquipSpots, EquipItem>(player.equips ?? []);
        worn.Remove(EquipSpots.Weapon);
        worn.Remove(EquipSpots.Pet);
        stage = new("PlayerHolderWorld");
        clonePlayer = new(player, worn, stage.Transform)
        {
            skipCompositeOnBuild = true, hideFlame = true, isMainPlayerStandIn = player.isMainPlayer,
            showCloak = player.showCloak, showHelm = false,
        };
        clonePlayer.customization ??= new();
        clonePlayer.eGO!.Add<SortingGroup>();
        clonePlayer.AssetUpdated.Add(Appear);
        clonePlayer.createAvatar();
        Run(WatchOut(clonePlayer));
    }

    IEnumerator<Wait> WatchOut(Player it)
    {
        yield return Wait.Until(() => !it.IsDressing);
        if (cloneCC == null) Failed.Raise();
    }

    void Appear()
    {
        if (clonePlayer?.eGO is not { } figure || !stage.IsAlive()) return;
        // The footprint too, or fights and the things of the map would find it.
        Util.SetLayerRecursively(figure, Layers.Find(Layer));
        ParticleDisablerOnMapSwitch.AttachTo(figure)?.DisableAll();
        if (stage.Find("Camera") == null) AddCamera(stage.Transform);
        Dressed.Raise();
    }

    static void AddCamera(Transform stage)
    {
        var eye = new SceneObject("Camera", stage) { IsActive = false };
        var camera = eye.Add<Camera>();
        camera.Mask = Layers.Mask(Layer);
        eye.Add<CharacterPreviewWorldDisplay>().previewCamera = camera;
        eye.IsActive = true;
    }

    public void Recolor(EntityArmorColor colors)
    {
        clonePlayer?.customization?.AlterColors(colors);
        if (cloneCC is not { } body) return;
        body.ArmorColor = colors;
        body.RefreshColors();
    }

    /// <summary>Puts hair on.</summary>
    /// <param name="look">What is seen of it; until it is there, the figure keeps the hair that it has.</param>
    public void Wear(HairInfo hair, Template? look)
    {
        clonePlayer?.customization?.SetHair(hair.ID, hair.Name, hair.Bundle);
        if (look != null && clonePlayer is { showHelm: false }) cloneCC?.setupHelm(look);
    }

    /// <summary>Shows the helmet, if there is one, or the hair.</summary>
    public void ReloadCloneHead(bool withHelm)
    {
        if (clonePlayer is not { Helm: not null } || clonePlayer.showHelm == withHelm) return;
        clonePlayer.showHelm = withHelm;
        clonePlayer.createAvatar();
    }

    public void ChangeGender(string gender) => clonePlayer?.ChangeGender(gender);

    protected override void OnLateUpdate()
    {
        if (clonePlayer?.eGO.OrNull()?.Transform is not { } figure) return;
        float scale = Transform.WorldScale.Y * holderScale;
        (figure.WorldPosition, figure.Scale) = (Transform.WorldPosition with { Z = 0 }, new(scale, scale, 1));
    }

    protected override void OnDestroyed()
    {
        clonePlayer?.Dispose();
        stage?.Destroy();
    }
}
