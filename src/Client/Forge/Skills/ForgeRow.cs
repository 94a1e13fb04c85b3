using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Skills;

namespace Everglow.Forge;

/// <summary>A class or a skill in a list, or an offer to add one.</summary>
public sealed class ForgeRow : Component
{
    [Required] public TextLabel title = null!, note = null!;
    public SkillIcon? icon;
    public SceneObject? filled, empty;
    public TextLabel? offer;
    public Image? offerSign;

    public void Show(string name, string number)
    {
        (title.Text, note.Text) = (name, number);
        if (filled != null) filled.IsActive = true;
        if (empty != null) empty.IsActive = false;
    }

    public void Show(Skill skill)
    {
        Show(skill.Name ?? "", $"Skill ID #{skill.ID}");
        icon?.Show(skill.Icon);
    }

    public void ShowOffer(string text, Color color)
    {
        (offer!.Text, offer.Color, offerSign!.Color) = (text, color, color);
        (filled!.IsActive, empty!.IsActive) = (false, true);
    }
}
