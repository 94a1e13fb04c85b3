using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>One look of a choice in a cutscene.</summary>
public sealed class Dialogger_OptionButton : Component
{
    [Required] public Button button = null!;
    [Required] public Image face = null!;
    [Required] public SceneObject iconContainer = null!;
    public SceneObject[] icons = [];
    /// <summary>The face in white, for an answer with a colour of its own.</summary>
    [Required] public Sprite white = null!;
    public Color darkText, lightText;

    /// <summary>How it looked before a film has painted it; null while none has.</summary>
    (Sprite? Face, Color Tint, ControlLook Look, ControlStyle Hovered, ControlStyle Pressed, Color Ink)? unpainted;

    /// <summary>Looks again as before any film has painted it.</summary>
    internal void Clean()
    {
        if (unpainted is not { } before) return;
        (face.Sprite, face.Color, button.Look, button.Hovered, button.Pressed, button.Caption!.Color) = before;
        unpainted = null;
        iconContainer.IsActive = false;
    }

    /// <param name="color">Null keeps color and icon.</param>
    /// <param name="icon">Counted from 1; 0 for none.</param>
    internal void Show(string text, Color? color, int icon)
    {
        button.Text = text;
        if (color is { } tint) Paint(tint, icon);
        Object.IsActive = true;
    }

    void Paint(Color tint, int icon)
    {
        unpainted ??= (face.Sprite, face.Color, button.Look, button.Hovered, button.Pressed, button.Caption!.Color);
        (face.Sprite, face.Color) = (white, tint);
        (button.Look, button.Hovered, button.Pressed) = (ControlLook.Tint, new Color(0.92f, 0.92f, 0.92f), new Color(0.8f, 0.8f, 0.8f));
        button.Caption!.Color = tint.Brightness > 0.5f ? darkText : lightText;
        iconContainer.IsActive = icon > 0;
        for (int i = 0; i < icons.Length; i++) icons[i].IsActive = i == icon - 1;
    }
}
