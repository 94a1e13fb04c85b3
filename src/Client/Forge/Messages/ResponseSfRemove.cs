/*
 * Empties a class slot but leaves the skill itself in AllSkills, so success is raised with no
 * skill's id.
 */
using Everglow.Skills;

namespace Everglow.Forge;

public sealed class ResponseSfRemove : ForgeAnswer
{
    public string? Name;
    public int Slot;

    public ResponseSfRemove() => Cmd = "sfRemove";

    public override void Execute()
    {
        SfClassSlots.Remove(Name, Slot);
        CharacterClass.RaiseSuccess(-1);
    }
}
