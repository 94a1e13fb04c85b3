using Everglow.Engine.Graphics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Skills;

public sealed class Skill
{
    public enum ActionType { Regular, Auto, Flex, Hold, Channel, Parallel, Repeat }

    /// <summary>Where their pictures lie.</summary>
    public const string Icons = "UI/SpriteAssets/ClassSkillIcons/";
    const float LeastHaste = 0.5f;

    public int ID { get; set; }
    public ActionType Action { get; set; }
    public string? Name { get; set; }
    public string? Description { get; set; }
    public string? Icon { get; set; }
    /// <summary>0 is the automatic attack, 1 to 5 are the other keys.</summary>
    public int Slot { get; set; }
    /// <summary>The skill's nodes; only its editor reads them, the server plays them. They may be no list.</summary>
    public JToken? Data { get; set; }
    /// <summary>The editor's layout of the nodes.</summary>
    public JToken? ForgeData { get; set; }
    public float AutoHRange { get; set; }
    public float AutoVRange { get; set; }
    public bool AutoHoldAtRange { get; set; }
    public int RegularMana { get; set; }
    public int MaxCharges { get; set; }
    public int BaseCooldownMs { get; set; }
    /// <summary>Whether haste does not shorten the cooldown.</summary>
    public bool CooldownFlat { get; set; }

    /// <summary>When the server has told it, by this computer's clock.</summary>
    [JsonIgnore] public DateTime Told { get; } = DateTime.Now;

    [JsonConstructor] public Skill() { }

    public Skill(int id, ActionType action, string? name, string? description, string? icon, int slot, JToken? data, float autohRange,
        float autovRange, JToken? forgedata, bool autoHoldAtRange, int mana)
    {
        (ID, Action, Name, Description, Icon, Slot) = (id, action, name, description, icon, slot);
        (Data, ForgeData) = (data?.DeepClone() ?? new JArray(), forgedata?.DeepClone() ?? new JArray());
        (AutoHRange, AutoVRange, AutoHoldAtRange, RegularMana) = (autohRange, autovRange, autoHoldAtRange, mana);
    }

    /// <summary>A skill as the server describes it; there a cost is negative.</summary>
    public Skill(ResponseActions.SkillData skill, int slot)
    {
        (ID, Action, Name, Description, Icon, Slot) = (skill.id, skill.act, skill.nam, skill.desc, skill.icon, slot);
        AutoHRange = skill.autoHRange;
        AutoVRange = skill.autoVRange;
        AutoHoldAtRange = skill.autoHoldAtRange;
        RegularMana = -skill.regMana;
        (MaxCharges, BaseCooldownMs, CooldownFlat) = (skill.charges, skill.cd, skill.cdFlat);
    }

    public Skill Clone(int id) => new(id, Action, Name, Description, Icon, Slot, Data, AutoHRange, AutoVRange, ForgeData,
        AutoHoldAtRange, RegularMana)
    {
        BaseCooldownMs = BaseCooldownMs, CooldownFlat = CooldownFlat,
    };

    /// <summary>The picture of a skill, which may have several names: the last one that is found counts.</summary>
    public static Sprite? LoadIcon(string? icons)
    {
        Sprite? found = null;
        foreach (string icon in (icons ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
            found = Library.Load<Sprite>(Icons + icon) ?? found;
        return found;
    }

    public static float HasteMultiplier(float haste) => MathF.Max(haste, LeastHaste);
    public int CurrentCooldownMs(float haste) => CooldownFlat ? BaseCooldownMs : (int)MathF.Round(HasteMultiplier(haste) * BaseCooldownMs);

    public static bool IsFlexOrAbove(ActionType action) => action is > ActionType.Auto and not ActionType.Repeat;
    public static bool IsAboveFlex(ActionType action) => action is > ActionType.Flex and not ActionType.Repeat;
}
