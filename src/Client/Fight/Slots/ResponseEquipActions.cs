/*
 * Puts a class change into effect: hands on the particle list and the skills it carries, then
 * resets the player's skills.
 */
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;

namespace Everglow.Fight;

public sealed class ResponseEquipActions : Response
{
    public Dictionary<int, ResponseActions.SkillData>? skillList;
    public List<string>? particleList;

    public ResponseEquipActions() => Cmd = "sEAct";

    /// <summary>The class has changed: ends everything of the old one.</summary>
    public override void Execute()
    {
        ParticlesManager.Instance?.SetPendingClassParticles(particleList);
        Entity.myPlayerData.ClassData.setSkills(skillList);
        // Runs after setSkills, so the new skills are already set; skipped without a main player.
        Entity.mainPlayer?.FullSkillReset();
    }
}
