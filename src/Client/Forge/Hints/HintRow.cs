using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>A hint in the list of all. A click leads to its node.</summary>
public sealed class HintRow : Component
{
    [Required] public TextLabel title = null!, why = null!;
    [Required] public Button button = null!;

    SkillHintsView view = null!;
    SkillHints.Hint hint;

    protected override void OnCreated() => button.Clicked.Add(() => view.GoTo(hint));

    public void Show(SkillHintsView view, SkillHints.Hint hint)
    {
        (this.view, this.hint) = (view, hint);
        (title.Text, why.Text) = ($"{NodeKind.GetDisplayName(hint.Entry)} · {hint.Title}", hint.Why);
    }
}
