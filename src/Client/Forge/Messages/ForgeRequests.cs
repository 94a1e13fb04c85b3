using Everglow.Skills;

namespace Everglow.Forge;

public sealed class RequestSkillForgeInit() : ForgeRequest<ResponseSfInit>("sfInit");

public sealed class RequestSkillForgeNew(int classID, Skill.ActionType action, string name, string description, string icon, int slot,
    string data, string forge)
    : ForgeRequest<ResponseSfNew>("sfNew", classID, action, name, description, icon, slot, data, forge);

public sealed class RequestSkillForgeNewLib(Skill.ActionType action, string name, string description, string icon,
    string data, string forge)
    : ForgeRequest<ResponseSfNewLib>("sfNewLib", action, name, description, icon, data, forge);

public sealed class RequestSkillForgeSave(int classID, int oldSlot, int slot, int skillID, Skill.ActionType action, string name,
    string description, string icon, string data, string forge)
    : ForgeRequest<ResponseSfUpdate>("sfSave", classID, oldSlot, slot, skillID, action, name, description, icon, data, forge)
{
    protected override int About => skillID;
}

public sealed class RequestSkillForgeEdit(int skillID, Skill.ActionType action, string name, string description, string icon,
    string data, string forge)
    : ForgeRequest<ResponseSfEdit>("sfEdit", skillID, action, name, description, icon, data, forge)
{
    protected override int About => skillID;
}

public sealed class RequestSkillForgeClone(int classID, int skillID) : ForgeRequest<ResponseSfClone>("sfClone", classID, skillID);
public sealed class RequestSkillForgeLink(int classID, int skillID) : ForgeRequest<ResponseSfLink>("sfLink", classID, skillID);
public sealed class RequestSkillForgeDelete(int classID, int slot) : ForgeRequest<ResponseSfRemove>("sfDel", classID, slot);
