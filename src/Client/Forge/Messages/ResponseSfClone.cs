/*
 * Enters a cloned skill under its new id and in its class slot, then reports success.
 */
using Everglow.Skills;

namespace Everglow.Forge;

public sealed class ResponseSfClone : ForgeAnswer
{
    public string? Name;
    public int Slot;
    public int Copy;

    public ResponseSfClone() => Cmd = "sfClone";

    public override void Execute()
    {
        if (Skill >= 0)
        {
            // The clone is made from the skill held here; if that is missing, the slot is still
            // set.
            if (CharacterClass.AllSkills is { } all && all.TryGetValue(Copy, out var copied)) all[Skill] = copied.Clone(Skill);
            SfClassSlots.Set(Name, Slot, Skill);
        }
        CharacterClass.RaiseSuccess(Skill);
    }
}
