using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>A row of the <see cref="TitleList"/>.</summary>
public sealed class TitleOption : Component
{
    [Required] public TextLabel title = null!;
    [Required] public SceneObject savedHighlight = null!;
    [Required] public Button button = null!;

    /// <param name="text">The title, or why there is none.</param>
    /// <param name="isSaved">Whether others see it now; null for a row that is no title.</param>
    public void Show(string text, bool? isSaved = null)
    {
        title.Text = text;
        (savedHighlight.IsActive, button.Interactable) = (isSaved == true, isSaved != null);
    }
}
