using System.Numerics;
using Everglow.Assets;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Items;

/// <summary>The picture of an item: as it looks, clothes on the player's own figure, or a sign if it has no art.</summary>
public sealed class PreviewSpriteImage : Component
{
    const float WeaponTurn = 115, StageSize = 4, Sharpness = 2.5f, LargestModel = 2.2f, LargestCape = 1.4f, LargestThing = 1.6f;

    [Required] public Image img = null!, RarityImage = null!, memberIcon = null!, GMIcon = null!, notConverted = null!;
    [Required] public RawImage rTexture = null!;
    public Sprite? genericArmor, genericWeapon, genericHelm, genericCape, genericNote, genericHouse, missingEquip;
    /// <summary>The largest side of a flat picture.</summary>
    public float mostSize = 440;

    readonly WebPicture likeness = new();
    ModelStage? stage;
    AssetBundleLoader? assetBundleLoader;
    Item item = new();

    [CodeOnly] public EquipSpots spot => item.EquipSpot;
    ModelStage Stage => stage ??= new(rTexture, StageSize, Sharpness);

    /// <summary>Shows an item in place of the last one, whose archive may still be loading.</summary>
    public void setup(Item itemData)
    {
        KillGameObject();
        item = itemData;
        RarityImage.Color = item.ItemType == iType.Pattern && item.GetPattern() is { } gem ? gem.GetColorCode()
            : Item.GetItemRarityColor(item);
        (memberIcon.Object.IsActive, GMIcon.Object.IsActive) = (item.UpgradeOnly, item.Coins);
        img.Color = Color.Clear;
        try { DetermineDisplayedObject(); }
        catch (Exception error)
        {
            Log.Warning($"Could not set PreviewSpriteImage: {error}");
            setDefaultImageSprite();
        }
    }

    /// <summary>Whether a thing that nobody wears has a picture. The archive of a house is its map.</summary>
    bool IsPictured => spot != EquipSpots.House && item.Bundle != null && item.PrefabName is not (null or "");

    void DetermineDisplayedObject()
    {
        if (item.ItemType is iType.Trait or iType.Pattern) setDefaultImageSprite();
        else if (spot == EquipSpots.Weapon) Load(ShowWeapon);
        else if (spot is EquipSpots.Head or EquipSpots.Class or EquipSpots.Armor) ShowPlayerClone();
        else if (spot == EquipSpots.Back) Load(ShowCape);
        else if (spot is EquipSpots.Pet or EquipSpots.HouseItem || IsPictured) Load(ShowModel);
        else setDefaultImageSprite();
    }

    /// <summary>Loads the item's archive. By the time it has come, another item may be shown.</summary>
    async void Load(Func<AssetBundleLoader, bool> show)
    {
        var ticket = assetBundleLoader = new(item.Bundle);
        bool isThere = await ticket.LoadAsync();
        if (ticket != assetBundleLoader) return;
        if (ticket.isError) Log.Error($"{item.Name} has no picture: {ticket.Error}");
        try
        {
            if (isThere && show(ticket)) return;
        }
        catch (Exception error) { Log.Error($"{item.Name} has no picture: {error}"); }
        setDefaultImageSprite();
    }

    bool ShowWeapon(AssetBundleLoader from)
    {
        if (from.getGameObject(item.PrefabName) is not { } template) return false;
        var it = template.Instantiate(active: false);
        var blade = it.Get<WeaponSlots>()?.First;
        it.Destroy();
        if (blade == null) return ShowModel(from);
        ShowImage(blade, WeaponTurn);
        return true;
    }

    bool ShowCape(AssetBundleLoader from)
    {
        if (from.getGameObject("CapeGO") is not { } template) return false;
        Stage.ShowModel(template, LargestCape, static it =>
        {
            // The others show how it moves.
            foreach (var other in it.Transform.Children.Skip(1)) other.Object.IsActive = false;
            (Entity.mainPlayer?.avt as HumanoidAvatar)?.CC?.ColorCape(it);
        });
        return true;
    }

    bool ShowModel(AssetBundleLoader from)
    {
        if (from.getGameObject(item.PrefabName) is not { } template) return false;
        Stage.ShowModel(template, spot == EquipSpots.HouseItem ? LargestModel : LargestThing);
        if (int.TryParse(item.StatueCid, out int character))
            StatuePictures.RequestPreviewSprite(likeness, character, found => ShowStatueArt(template, found));
        return true;
    }

    /// <summary>Shows a player's picture in place of the empty pedestal.</summary>
    void ShowStatueArt(Template template, Sprite picture) => Stage.ShowModel(template, LargestModel, it =>
    {
        if (it.GetBelow<SpriteRenderer>() is { } pedestal) pedestal.Sprite = picture;
    });

    /// <summary>Shows clothes on a copy of the player; a helmet together with what the player wears.</summary>
    void ShowPlayerClone()
    {
        if (Entity.mainPlayer is not { } player)
        {
            setDefaultImageSprite();
            return;
        }
        var worn = new Dictionary<EquipSpots, EquipItem> { [spot] = item };
        if (spot != EquipSpots.Head) Stage.ShowPlayer(player, worn, 0.8f, new(0, -3));
        else
        {
            if ((player.Armor ?? player.Class) is { } outfit) worn[outfit.EquipSpot] = outfit;
            Stage.ShowPlayer(player, worn, 1.45f, new(-0.3f, -9.7f));
        }
    }

    void setDefaultImageSprite() => ShowImage(spot switch
    {
        _ when item.ItemType == iType.Pattern => ListTab.LoadIcon(TabType.Gems),
        EquipSpots.Weapon => genericWeapon,
        EquipSpots.Head => genericHelm,
        EquipSpots.Back => genericCape,
        EquipSpots.Class or EquipSpots.Armor => genericArmor,
        EquipSpots.House => genericHouse,
        _ when item.ItemType == iType.Note => genericNote,
        _ when item.ItemType == iType.Spellstone => ListTab.LoadIcon(TabType.Spellstone),
        _ => missingEquip,
    }, 0);

    void ShowImage(Sprite? sprite, float turn)
    {
        stage?.Clear();
        if (sprite == null) return;
        var size = new Vector2(sprite.Area.Width, sprite.Area.Height);
        img.Rect.SizeDelta = size * MathF.Min(1, mostSize / MathF.Max(size.X, size.Y));
        img.Transform.Angles = new(0, 0, turn);
        (img.Sprite, img.Color) = (sprite, Color.White);
    }

    /// <summary>Marks art that this client does not have.</summary>
    public void ShowNotConverted(bool on) => notConverted.Object.IsActive = on;

    /// <summary>Removes what is shown, and calls off what still loads.</summary>
    void KillGameObject()
    {
        assetBundleLoader?.Dispose();
        assetBundleLoader = null;
        likeness.Clear();
        stage?.Clear();
    }

    protected override void OnDestroyed()
    {
        KillGameObject();
        stage?.Dispose();
    }
}
