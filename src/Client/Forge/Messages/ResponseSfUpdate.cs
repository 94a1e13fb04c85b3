/*
 * Stores a saved skill and brings its class slots up to date, then reports success.
 */
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

public sealed class ResponseSfUpdate : ForgeAnswer
{
    public string? Name;
    public int OldSlot;
    public int Slot;
    public JObject? Data;

    public ResponseSfUpdate() => Cmd = "sfUpdate";

    public override void Execute()
    {
        CharacterClass.Put(Skill, Data);
        if (Skill >= 0)
        {
            // Only a move empties the old slot: from 2 to 5, 2 is removed and 5 is set.
            if (OldSlot != Slot) SfClassSlots.Remove(Name, OldSlot);
            SfClassSlots.Set(Name, Slot, Skill);
        }
        CharacterClass.RaiseSuccess(Skill);
    }
}
