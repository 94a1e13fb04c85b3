using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Skills;

namespace Everglow.Forge;

/// <summary>A class or a skill in a list, or an offer to add one.</summary>
public sealed class ForgeRow : Component
{
    [Required] public TextLabel title = null!, note = null!;
    [Required] public SkillIcon icon = null!;
    [Required] public SceneObject filled = null!, empty = null!;
    [Required] public TextLabel offer = null!;
    [Required] public Image offerSign = null!;

    public void Show(string name, string number)
    {
        (title.Text, note.Text) = (name, number);
        (filled.IsActive, empty.IsActive) = (true, false);
    }

    public void Show(Skill skill)
    {
        Show(skill.Name ?? "", $"Skill ID #{skill.ID}");
        icon.Show(skill.Icon);
    }

    public void ShowOffer(string text, Color color)
    {
        (offer.Text, offer.Color, offerSign.Color) = (text, color, color);
        (filled.IsActive, empty.IsActive) = (false, true);
    }
}
