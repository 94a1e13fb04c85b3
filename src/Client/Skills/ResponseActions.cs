/*
 * Brings the player's skills in an "sAct" message; Execute passes the whole message to the
 * subscribers of Received.
 */
namespace Everglow.Skills;

public sealed class ResponseActions : Response
{
    /// <summary>
    /// CharacterClass.setSkills takes such a dictionary with the slot as key, and null as empty.
    /// </summary>
    public Dictionary<int, ResponseActions.SkillData>? skillList;
    public List<string>? particleList;

    public ResponseActions() => Cmd = "sAct";

    public static Signal<ResponseActions> Received { get; } = new();

    public override void Execute() => Received.Raise(this);

    public sealed class SkillData
    {
        public int id;
        public Skill.ActionType act;
        public string? nam;
        public string? icon;
        public string? desc;
        public float autoHRange;
        public float autoVRange;
        public bool autoHoldAtRange;
        /// <summary>
        /// The Skill constructor flips the sign: -15 here becomes a RegularMana of 15.
        /// </summary>
        public int regMana;
        public int charges;
        /// <summary>The cooldown in milliseconds.</summary>
        public int cd;
        /// <summary>
        /// If true, Skill.CurrentCooldownMs returns cd unchanged by haste.
        /// </summary>
        public bool cdFlat;
    }

    public sealed class PassiveSkill
    {
        public int id;
        public string? nam;
        public string? icon;
    }
}
