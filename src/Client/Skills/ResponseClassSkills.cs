/*
 * Carries skills and passives together with an ItemID in a "classSkills" message; both collections
 * may be null.
 */
namespace Everglow.Skills;

public sealed class ResponseClassSkills : Response
{
    public int ItemID;
    public Dictionary<int, ResponseActions.SkillData>? skillList;
    public List<ClassPassive>? passives;

    public ResponseClassSkills() => Cmd = "classSkills";
}

/// <summary>A passive skill of a class.</summary>
public sealed class ClassPassive
{
    public int id;
    public string? nam;
    public string? desc;
    public string? icon;
    public int rank;
}
