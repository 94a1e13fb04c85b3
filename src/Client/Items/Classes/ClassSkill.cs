using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Skills;

namespace Everglow.Items;

/// <summary>A row that explains a skill or a passive of a class.</summary>
public sealed class ClassSkill : Component
{
    const float LockedAlpha = 0.4f;

    [Required] public TextLabel title = null!, text = null!, number = null!;
    [Required] public Image art = null!;
    [Required] public SceneObject key = null!;
    [Required] public CanvasGroup group = null!;

    int rank;

    /// <param name="place">Its number on the skill bar.</param>
    /// <param name="skill">Null where the class has none.</param>
    public void Show(int place, ResponseActions.SkillData? skill)
    {
        (title.Text, text.Text, number.Text) = (skill?.nam ?? "???", skill?.desc ?? "Locked", place.ToString());
        SetIcon(skill?.icon);
    }

    public void Show(ClassPassive passive)
    {
        rank = passive.rank;
        title.Text = passive.nam + (rank > 0 ? $"  <size=70%>(Rank {rank})</size>" : "");
        text.Text = passive.desc ?? "";
        key.IsActive = false;
        SetIcon(passive.icon);
    }

    /// <summary>Fades what the class learns at a higher rank.</summary>
    public void ShowRank(int reached) => group.Alpha = reached < rank ? LockedAlpha : 1;

    void SetIcon(string? icons)
    {
        art.Sprite = Skill.LoadIcon(icons);
        art.Object.IsActive = art.Sprite != null;
    }
}
