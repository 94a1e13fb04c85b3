using Everglow.Assets;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Looks;

namespace Everglow.Staff;

/// <summary>Dresses two figures alike: one with a composed texture, the other with materials. They should look the same.</summary>
public sealed class DressingPage : Component
{
    static readonly string[] Outfits =
    [
        "wayfarer", "dawnplate", "fairplate", "guardcoat", "scholargown", "scoutcoat", "teaapron", "keeperrobe", "forgeapron", "longcoat",
        "fairdress", "waistcoat", "youngster",
    ];
    static readonly string[] Hairs =
    [
        "tousled", "swept", "curls", "tied", "ponytail", "braid", "bob", "waves", "crop", "fullbeard", "moustache", "topknot", "elder",
        "bun", "pixie", "pigtails", "headscarf", "cloud", "lampboy", "lampgirl",
    ];
    static readonly string[] Helms = ["no helmet", "dawnhelm", "nightwatch", "sunhat", "tallhat"],
        Capes = ["no cape", "travelcape", "wintercape", "suncape"];
    static readonly string[] Pets = ["no pet", "glimfox", "glimfox-night"];
    static readonly (string Name, iType Kind)[] Weapons =
    [
        ("no weapon", iType.None), ("sword", iType.Sword), ("axe", iType.Axe), ("staff", iType.Staff), ("bow", iType.Bow),
        ("dagger", iType.Dagger), ("mitt", iType.Gauntlet), ("corkpopper", iType.Gun), ("seedspitter", iType.HandGun),
        ("peashooter", iType.Rifle), ("rollingpin", iType.Mace), ("spoon", iType.Wand), ("curtainpole", iType.Polearm),
        ("towel", iType.Whip), ("tally", iType.Sword), ("candlestaff", iType.Staff), ("lightedge", iType.Sword),
        ("swallowedsword", iType.Sword), ("farbow", iType.Bow), ("teaspoon", iType.Wand),
    ];

    [Required] public SceneObject? Pictured, Masked;
    [Required] public UICharColorList? Colors;
    [Required] public TextLabel? ColorName;
    [Required] public ComboBox? Outfit, Hair, Weapon, Pet, Helm, Cape;
    /// <summary>One for each category, in its order.</summary>
    public List<UIColorButton> Swatches = [];

    readonly AvatarCustomization look = new([0x744418, 0x0D319A, 0xFFD290])
    {
        BaseColor = 0x006666,
        TrimColor = 0xFFD700,
        AccessoryColor = 0x994400,
    };
    Player[] people = [];

    protected override void OnStart()
    {
        Outfit!.SetOptions(Outfits);
        Hair!.SetOptions(Hairs);
        Weapon!.SetOptions(Weapons.Select(weapon => weapon.Name));
        Pet!.SetOptions(Pets);
        Helm!.SetOptions(Helms);
        Cape!.SetOptions(Capes);
        look.SetHair(0, Hairs[0], Archive("hair/" + Hairs[0]));
        people = [Stand(1, Pictured!, false), Stand(2, Masked!, true)];
        Colors!.OnSelectedColor += Take;
        Show();
    }

    Player Stand(int id, SceneObject place, bool isMasked)
    {
        var data = new ComUserData
        {
            uid = id, Name = place.Name, intState = 1, strGender = "M", customization = look, showHelm = true, showCloak = true, eqp = [],
        };
        var person = new Player(data) { skipCompositeOnBuild = isMasked };
        person.equips![EquipSpots.Armor] = Wear(EquipSpots.Armor, iType.Armor, "items/" + Outfits[0], "ArmorBones");
        person.init();
        person.eGO!.Transform.SetParent(place.Transform, false);
        return person;
    }

    internal static AssetBundleData Archive(string name) => new(name + ".ostrel3d") { VersionContent = 1 };
    internal static EquipItem Wear(EquipSpots place, iType kind, string archive, string template) =>
        new() { EquipSpot = place, ItemType = kind, Bundle = Archive(archive), PrefabName = template };

    void Put(EquipSpots place, EquipItem? item)
    {
        foreach (var person in people)
            if (item != null) person.EquipItem(item);
            else person.unequipItem(place);
    }

    [Bindable] public void SetOutfit(int choice) =>
        Put(EquipSpots.Armor, Wear(EquipSpots.Armor, iType.Armor, "items/" + Outfits[choice], "ArmorBones"));
    [Bindable] public void SetHelm(int choice) =>
        Put(EquipSpots.Head, choice > 0 ? Wear(EquipSpots.Head, iType.Helm, "items/" + Helms[choice], "HelmGO") : null);
    [Bindable] public void SetCape(int choice) =>
        Put(EquipSpots.Back, choice > 0 ? Wear(EquipSpots.Back, iType.Cape, "items/" + Capes[choice], "CapeGO") : null);
    [Bindable] public void SetPet(int choice) =>
        Put(EquipSpots.Pet, choice > 0 ? Wear(EquipSpots.Pet, iType.Pet, "items/glimfox", Pets[choice]) : null);
    [Bindable] public void SetWeapon(int choice) =>
        Put(EquipSpots.Weapon, choice > 0 ? Wear(EquipSpots.Weapon, Weapons[choice].Kind, "items/weapons", Weapons[choice].Name) : null);

    [Bindable]
    public void SetHair(int choice)
    {
        look.SetHair(choice, Hairs[choice], Archive("hair/" + Hairs[choice]));
        foreach (var person in people) person.createAvatar();
    }

    [Bindable]
    public void SetFemale(bool isFemale)
    {
        foreach (var person in people) person.ChangeGender(isFemale ? "F" : "M");
    }

    [Bindable]
    public void Play(string state)
    {
        foreach (var person in people) person.avt?.getAnimator()?.Play(state, 0);
    }

    [Bindable]
    public void Choose(string category)
    {
        Colors!.currentCategory = Enum.Parse<CharColorCategory>(category);
        Colors.InstantiateColors();
        Show();
    }

    void Take(Color color)
    {
        var colors = look.GetArmorColor();
        switch (Colors!.currentCategory)
        {
            case CharColorCategory.Hair: colors.Hair = color; break;
            case CharColorCategory.Skin: colors.Skin = color; break;
            case CharColorCategory.Eyes: colors.Eyes = color; break;
            case CharColorCategory.Base: colors.Base = color; break;
            case CharColorCategory.Trim: colors.Trim = color; break;
            default: colors.Accessory = color; break;
        }
        look.AlterColors(colors);
        people[0].ChangeColors(colors);
        if (people[1].avt is HumanoidAvatar { CC: { } figure })
        {
            figure.ArmorColor = colors;
            figure.RefreshColors();
        }
        Show();
    }

    void Show()
    {
        var colors = look.GetArmorColor();
        Color[] all = [colors.Hair, colors.Skin, colors.Eyes, colors.Base, colors.Trim, colors.Accessory];
        for (int i = 0; i < Swatches.Count; i++) Swatches[i].SetColor(all[i]);
        var category = Colors!.currentCategory;
        ColorName!.Text = $"{category}: {UICharColorList.GetColorName(all[(int)category], category)}";
    }
}
