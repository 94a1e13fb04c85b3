using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>A hint about the selected node. Staff can dismiss it.</summary>
public sealed class HintCard : Component
{
    [Required] public TextLabel title = null!, why = null!;
    [Required] public Button dismiss = null!;

    SkillHintsView view = null!;
    SkillHints.Hint hint;

    protected override void OnCreated() => dismiss.Clicked.Add(() => view.Dismiss(hint));

    public void Show(SkillHintsView view, SkillHints.Hint hint)
    {
        (this.view, this.hint) = (view, hint);
        (title.Text, why.Text) = (hint.Title, hint.Why);
    }
}

/// <summary>A guide that can be folded up. It is open when staff see it for the first time; then it stays as they leave it.</summary>
public sealed class GuideCard : Component
{
    [Required] public TextLabel title = null!, body = null!;
    [Required] public Button head = null!;
    [Required] public Transform chevron = null!;

    string key = "";

    protected override void OnCreated() => head.Clicked.Add(() =>
    {
        Open(!body.Object.IsActive);
        Remember(body.Object.IsActive);
    });

    public void Show(string id, JToken guide)
    {
        key = "sf.guide." + id;
        title.Text = $"{guide["Title"]}";
        body.Text = SfMarkup.FormatBody($"{guide["Body"]}");
        Open(FirstOpen());
    }

    bool FirstOpen()
    {
        if (Store.GetInt(key) is { } left) return left == 1;
        Remember(false);
        return true;
    }

    void Open(bool isOpen)
    {
        body.Object.IsActive = isOpen;
        chevron.Angles = new(0, 0, isOpen ? 0 : 90);
    }

    void Remember(bool isOpen)
    {
        Store.SetInt(key, isOpen ? 1 : 0);
        Store.Save();
    }
}
