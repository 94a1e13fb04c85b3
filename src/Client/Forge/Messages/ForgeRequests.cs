using Everglow.Skills;

namespace Everglow.Forge;

public sealed class RequestSkillForgeInit() : Request("sfInit");

public sealed class RequestSkillForgeNew(int classID, Skill.ActionType action, string name, string description, string icon, int slot, string data, string forge)
    : Request("sfNew", classID, action, name, description, icon, slot, data, forge);

public sealed class RequestSkillForgeNewLib(Skill.ActionType action, string name, string description, string icon, string data, string forge)
    : Request("sfNewLib", action, name, description, icon, data, forge);

public sealed class RequestSkillForgeSave(int classID, int oldSlot, int slot, int skillID, Skill.ActionType action, string name, string description, string icon, string data, string forge)
    : Request("sfSave", classID, oldSlot, slot, skillID, action, name, description, icon, data, forge);

public sealed class RequestSkillForgeEdit(int skillID, Skill.ActionType action, string name, string description, string icon, string data, string forge)
    : Request("sfEdit", skillID, action, name, description, icon, data, forge);

public sealed class RequestSkillForgeClone(int classID, int skillID) : Request("sfClone", classID, skillID);
public sealed class RequestSkillForgeLink(int classID, int skillID) : Request("sfLink", classID, skillID);
public sealed class RequestSkillForgeDelete(int classID, int slot) : Request("sfDel", classID, slot);
