/*
 * Builds one dressed figure for each entry of Sitters when the page starts, and sets them in a
 * centred row below this object. In each frame it switches off the figures' own animation
 * controls, so that they don't work against the page. IsReady turns true once there are figures,
 * no avatar is loading and each one has an animator; before that there is nothing to judge.
 */
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Staff;

/// <summary>One figure on the page.</summary>
public sealed class Sitter
{
    public string Outfit = "wayfarer", Hair = "tousled", Cape = "", Weapon = "", Gender = "M";
    public iType Kind = iType.Sword;
    public Color Cloth = Color.Parse("#3E6FA8"), HairColor = Color.Parse("#744418");
}

/// <summary>Figures side by side without a background, to judge their animations.</summary>
public sealed class PeoplePage : Component
{
    public float Apart = 4;
    public List<Sitter> Sitters = [];

    readonly List<Player> people = [];

    /// <summary>Whether all figures are dressed.</summary>
    public bool IsReady =>
        people.Count > 0 && people.TrueForAll(person => person.avt is { isLoading: false } avatar && avatar.getAnimator() != null);

    protected override void OnStart()
    {
        foreach (var sitter in Sitters) people.Add(Stand(sitter));
    }

    protected override void OnUpdate()
    {
        // Only the page moves the figures.
        foreach (var person in people)
            if (person.animation.OrNull() is { } control) control.Enabled = false;
    }

    Player Stand(Sitter sitter)
    {
        var look = new AvatarCustomization([Util.ColorToInt(sitter.HairColor), 0x0D319A, 0xFFD290])
        {
            BaseColor = Util.ColorToInt(sitter.Cloth),
            TrimColor = 0xFFD98A,
            AccessoryColor = 0x994400,
        };
        look.SetHair(0, sitter.Hair, DressingPage.Archive("hair/" + sitter.Hair));
        // The figure is not in the list yet, so Count is its index: the first one gets uid 1 and
        // the name "Person0".
        var person = new Player(new ComUserData { uid = people.Count + 1, Name = "Person" + people.Count, intState = 1,
            strGender = sitter.Gender, customization = look, showHelm = true, showCloak = true, eqp = [] });
        person.equips![EquipSpots.Armor] = DressingPage.Wear(EquipSpots.Armor, iType.Armor, "items/" + sitter.Outfit, "ArmorBones");
        // Cape and weapon are optional: an empty name leaves the slot alone, while an outfit is
        // always put on.
        if (sitter.Cape != "")
            person.equips[EquipSpots.Back] = DressingPage.Wear(EquipSpots.Back, iType.Cape, "items/" + sitter.Cape, "CapeGO");
        if (sitter.Weapon != "")
            person.equips[EquipSpots.Weapon] = DressingPage.Wear(EquipSpots.Weapon, sitter.Kind, "items/weapons", sitter.Weapon);
        person.init();
        person.eGO!.Transform.SetParent(Transform, false);
        // Centres the row around zero. With three sitters and Apart 4, the counts 0, 1 and 2 give
        // the places -4, 0 and 4.
        person.eGO.Transform.Position = new((people.Count - (Sitters.Count - 1) / 2f) * Apart, 0, 0);
        return person;
    }
}
