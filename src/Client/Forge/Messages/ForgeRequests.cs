using Everglow.Skills;

namespace Everglow.Forge;

public sealed class RequestSkillForgeInit() : ForgeRequest<ResponseSfInit>("sfInit");

/// <summary>Asks the server to store a skill.</summary>
public abstract class SkillRequest<T>(SkillText skill, string c, params ReadOnlySpan<object?> parameters)
    : ForgeRequest<T>(c, parameters) where T : ForgeAnswer
{
    public override bool IsShownBy(ForgeAnswer response) => response is not ResponseSfError && SkillText.Of(response.Skill) == skill;
}

public sealed class RequestSkillForgeNew(int classID, Skill.ActionType action, string name, string description, string icon, int slot,
    string data, string forge)
    : SkillRequest<ResponseSfNew>(new(action, name, description, icon, data, forge),
        "sfNew", classID, action, name, description, icon, slot, data, forge);

public sealed class RequestSkillForgeNewLib(Skill.ActionType action, string name, string description, string icon,
    string data, string forge)
    : SkillRequest<ResponseSfNewLib>(new(action, name, description, icon, data, forge),
        "sfNewLib", action, name, description, icon, data, forge);

public sealed class RequestSkillForgeSave(int classID, int oldSlot, int slot, int skillID, Skill.ActionType action, string name,
    string description, string icon, string data, string forge)
    : SkillRequest<ResponseSfUpdate>(new(action, name, description, icon, data, forge),
        "sfSave", classID, oldSlot, slot, skillID, action, name, description, icon, data, forge)
{
    protected override int About => skillID;
}

public sealed class RequestSkillForgeEdit(int skillID, Skill.ActionType action, string name, string description, string icon,
    string data, string forge)
    : SkillRequest<ResponseSfEdit>(new(action, name, description, icon, data, forge),
        "sfEdit", skillID, action, name, description, icon, data, forge)
{
    protected override int About => skillID;
}

public sealed class RequestSkillForgeClone(int classID, int skillID) : ForgeRequest<ResponseSfClone>("sfClone", classID, skillID);
public sealed class RequestSkillForgeLink(int classID, int skillID) : ForgeRequest<ResponseSfLink>("sfLink", classID, skillID);
public sealed class RequestSkillForgeDelete(int classID, int slot) : ForgeRequest<ResponseSfRemove>("sfDel", classID, slot);
