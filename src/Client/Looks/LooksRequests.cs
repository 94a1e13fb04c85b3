namespace Everglow.Looks;

public sealed class RequestChangeColor(int skin, int eye, int hair, int armorBase, int trim, int accessory, int hairId)
    : Request("changeColor", skin, eye, hair, armorBase, trim, accessory, hairId);

public sealed class RequestGenderSwap() : Request("genderSwap");
public sealed class RequestSaveCustomization(List<string> p) : Request("SaveCustom", p);
