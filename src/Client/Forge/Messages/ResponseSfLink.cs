/*
 * Puts an existing skill into a class slot, unless its id is negative, and reports success either
 * way.
 */
using Everglow.Skills;

namespace Everglow.Forge;

public sealed class ResponseSfLink : ForgeAnswer
{
    public string? Name;
    public int Slot;

    public ResponseSfLink() => Cmd = "sfLink";

    public override void Execute()
    {
        if (Skill >= 0) SfClassSlots.Set(Name, Slot, Skill);
        CharacterClass.RaiseSuccess(Skill);
    }
}
