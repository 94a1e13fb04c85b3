using Everglow.Ui;

namespace Everglow.Forge;

/// <summary>The editor for the skills of all classes.</summary>
[Window("UI/SkillForge", Access = Access.Developer, TakesKeys = true)]
public sealed class SkillForge : UIWindow
{
    public override bool KeepsWork => true;

    public override void closeClick() => Hide();
}
