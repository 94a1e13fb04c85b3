/*
 * Stores a new skill under its id without touching a class slot, then reports success.
 */
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

public sealed class ResponseSfNewLib : ForgeAnswer
{
    public JObject? Data;

    public ResponseSfNewLib() => Cmd = "sfNewLib";

    public override void Execute()
    {
        CharacterClass.Put(Skill, Data);
        CharacterClass.RaiseSuccess(Skill);
    }
}
