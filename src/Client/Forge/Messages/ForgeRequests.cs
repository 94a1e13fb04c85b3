/*
 * Turns each request of the forge into a command word with its values in a fixed order, and ties
 * it to the type of the answer that it waits for. Those that carry a whole skill go through
 * SkillRequest, which checks the skills at hand to tell whether an answer already shows what was
 * sent. Save and edit also name their skill, so that an answer about another one is not taken for
 * theirs.
 */
namespace Everglow.Forge;

public sealed class RequestSkillForgeInit() : ForgeRequest<ResponseSfInit>("sfInit");

/// <summary>Asks the server to store a skill.</summary>
public abstract class SkillRequest<T>(SkillText skill, string c, params ReadOnlySpan<object?> parameters)
    : ForgeRequest<T>(c, parameters) where T : ForgeAnswer
{
    /// <summary>
    /// Records compare by value, so all six parts must equal what AllSkills holds by now; an id
    /// without a skill gives false.
    /// </summary>
    public override bool IsShownBy(ForgeAnswer response) => response is not ResponseSfError && SkillText.Of(response.Skill) == skill;
}

public sealed class RequestSkillForgeNew(int classID, SkillText it, int slot)
    : SkillRequest<ResponseSfNew>(it, "sfNew", classID, it.Action, it.Name, it.Description, it.Icon, slot, it.Data, it.Layout);

public sealed class RequestSkillForgeNewLib(SkillText it)
    : SkillRequest<ResponseSfNewLib>(it, "sfNewLib", it.Action, it.Name, it.Description, it.Icon, it.Data, it.Layout);

public sealed class RequestSkillForgeSave(int classID, int oldSlot, int slot, int skillID, SkillText it)
    : SkillRequest<ResponseSfUpdate>(it, "sfSave", classID, oldSlot, slot, skillID,
        it.Action, it.Name, it.Description, it.Icon, it.Data, it.Layout)
{
    protected override int About => skillID;
}

public sealed class RequestSkillForgeEdit(int skillID, SkillText it)
    : SkillRequest<ResponseSfEdit>(it, "sfEdit", skillID, it.Action, it.Name, it.Description, it.Icon, it.Data, it.Layout)
{
    protected override int About => skillID;
}

public sealed class RequestSkillForgeClone(int classID, int skillID) : ForgeRequest<ResponseSfClone>("sfClone", classID, skillID);
public sealed class RequestSkillForgeLink(int classID, int skillID) : ForgeRequest<ResponseSfLink>("sfLink", classID, skillID);
public sealed class RequestSkillForgeDelete(int classID, int slot) : ForgeRequest<ResponseSfRemove>("sfDel", classID, slot);
