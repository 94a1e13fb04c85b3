using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>One look of a choice in a cutscene.</summary>
public sealed class Dialogger_OptionButton : Component
{
    [Required] public Button button = null!;
    [Required] public Image face = null!;
    [Required] public SceneObject iconContainer = null!;
    public SceneObject[] icons = [];

    /// <param name="color">Null keeps color and icon.</param>
    /// <param name="icon">Counted from 1; 0 for none.</param>
    internal void Show(string text, Color? color, int icon)
    {
        button.Text = text;
        Object.IsActive = true;
        if (color is not { } tint) return;
        face.Color = tint;
        iconContainer.IsActive = icon > 0;
        for (int i = 0; i < icons.Length; i++) icons[i].IsActive = i == icon - 1;
    }
}
