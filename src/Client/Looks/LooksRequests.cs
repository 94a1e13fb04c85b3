/*
 * Each request hands its command name and arguments to the base class.
 */
using Everglow.Entities;

namespace Everglow.Looks;

/// <summary>
/// The order is skin, eye, hair, while the mirror's arrays begin with hair; swapped ints would
/// still compile.
/// </summary>
public sealed class RequestChangeColor(int skin, int eye, int hair, int armorBase, int trim, int accessory, int hairId)
    : Request<ResponseChangeColor>("changeColor", skin, eye, hair, armorBase, trim, accessory, hairId)
{
    /// <summary>Everybody hears of everybody's change.</summary>
    public override bool IsAnswer(ResponseChangeColor response) => response.ID == Entity.mainPlayer?.ID;
}

public sealed class RequestGenderSwap() : Request("genderSwap");
public sealed class RequestSaveCustomization(List<string> p) : Request("SaveCustom", p);
