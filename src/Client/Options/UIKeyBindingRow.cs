using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Options;

/// <summary>One action with its key or button. The row in the options window is the template for all others.</summary>
public sealed class UIKeyBindingRow : Component
{
    [Required] public TextLabel nameText = null!, valueText = null!;
    public Button? button;
    public Image? valueIcon;
    public GamepadIconResolver? iconResolver;
    public TextLabel? gamepadNameText;
    public SceneObject? sectionHeader;

    public Color valueColor = new(0.85f, 0.85f, 0.85f), listeningColor = new(1, 0.82f, 0.25f), errorColor = new(0.95f, 0.42f, 0.36f);
    public string listeningText = "Press a key...", gamepadListeningText = "Press a button...", gamepadFixedText = "Not rebindable";
    public string resetRowName = "Reset Key Bindings", resetRowValue = "Reset";

    /// <summary>Null in the row that resets all others.</summary>
    [CodeOnly] public KeyBindingEntry? Entry;

    public Button? Pressed => button ?? Object.Get<Button>();

    public void SetName(string text) => nameText.Text = text;

    public void SetValue(string text, Color colour)
    {
        (valueText.Text, valueText.Color) = (text, colour);
        Show(text: true, icon: false, glyphName: false);
    }

    /// <summary>Shows the icon of a button and its name, as far as they are known.</summary>
    /// <returns>Whether there was anything to show.</returns>
    public bool SetGlyph(Sprite? sprite, string buttonName, Color colour)
    {
        if (valueIcon != null && sprite != null) valueIcon.Sprite = sprite;
        if (gamepadNameText != null) (gamepadNameText.Text, gamepadNameText.Color) = (buttonName, colour);
        bool icon = valueIcon != null && sprite != null, glyphName = gamepadNameText != null && buttonName != "";
        Show(!icon && !glyphName, icon, glyphName);
        return icon || glyphName;
    }

    void Show(bool text, bool icon, bool glyphName)
    {
        valueText.Object.IsActive = text;
        if (valueIcon != null) valueIcon.Object.IsActive = icon;
        if (gamepadNameText != null) gamepadNameText.Object.IsActive = glyphName;
    }
}
