/*
 * Stores the changed skill before success is raised, so that listeners already find the new state.
 */
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

public sealed class ResponseSfEdit : ForgeAnswer
{
    public JObject? Data;

    public ResponseSfEdit() => Cmd = "sfEdit";

    public override void Execute()
    {
        CharacterClass.Put(Skill, Data);
        CharacterClass.RaiseSuccess(Skill);
    }
}
