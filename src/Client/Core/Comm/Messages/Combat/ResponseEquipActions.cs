/*
 * Passes the received skill list, even a null one, to the player's class data; particleList is not
 * read here.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseEquipActions : Response
{
    public Dictionary<int, ResponseActions.SkillData>? skillList;
    public List<string>? particleList;

    public ResponseEquipActions() => Cmd = "sEAct";

    public override void Execute() => Entity.myPlayerData.ClassData.setSkills(skillList);
}
