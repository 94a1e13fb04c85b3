/*
 * Stores a new skill, puts it into its class slot if the id is not negative, and then reports
 * success.
 */
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

public sealed class ResponseSfNew : ForgeAnswer
{
    public string? Name;
    public int Slot;
    public JObject? Data;

    public ResponseSfNew() => Cmd = "sfNew";

    public override void Execute()
    {
        CharacterClass.Put(Skill, Data);
        if (Skill >= 0) SfClassSlots.Set(Name, Slot, Skill);
        CharacterClass.RaiseSuccess(Skill);
    }
}
