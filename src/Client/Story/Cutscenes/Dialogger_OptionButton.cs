using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>One look of a choice in a cutscene.</summary>
public sealed class Dialogger_OptionButton : Component
{
    [Required] public Button button = null!;
    [Required] public Image buttonColor = null!;
    [Required] public SceneObject iconContainer = null!;
    public SceneObject[] iconList = [];
    /// <summary>The face in white, for an answer with a colour of its own.</summary>
    [Required] public Sprite white = null!;
    public Color darkText, lightText;

    /// <summary>How it looked before a film has painted it; null while none has.</summary>
    (Sprite? Face, Color Tint, ControlLook Look, ControlStyle Hovered, ControlStyle Pressed, Color Ink)? unpainted;

    /// <summary>Looks again as before any film has painted it.</summary>
    internal void Clean()
    {
        if (unpainted is not { } before) return;
        (buttonColor.Sprite, buttonColor.Color, button.Look, button.Hovered, button.Pressed, button.Caption!.Color) = before;
        unpainted = null;
        iconContainer.IsActive = false;
    }

    internal void SetButtonText(string text) => button.Text = text;

    internal void SetButtonColor(Color color)
    {
        unpainted ??= (buttonColor.Sprite, buttonColor.Color, button.Look, button.Hovered, button.Pressed, button.Caption!.Color);
        (buttonColor.Sprite, buttonColor.Color) = (white, color);
        (button.Look, button.Hovered, button.Pressed) = (ControlLook.Tint, new Color(0.92f, 0.92f, 0.92f), new Color(0.8f, 0.8f, 0.8f));
        button.Caption!.Color = color.Brightness > 0.5f ? darkText : lightText;
    }

    /// <param name="number">Counted from 1; 0 for none.</param>
    internal void SetIcon(int number)
    {
        iconContainer.IsActive = number > 0;
        for (int i = 0; i < iconList.Length; i++) iconList[i].IsActive = i == number - 1;
    }
}
