using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Input;

/// <summary>Shows the button or the key of an action in the UI.</summary>
[ForArchives]
public sealed class InputActionIcon : InputActionSign
{
    /// <summary>The component's own image unless another is set.</summary>
    public Image? iconImage;
    public TextLabel? keyboardText;
    public Image? keyboardBackground;

    protected override void OnCreated() => iconImage ??= Object.Get<Image>();

    protected override void ShowGlyph(Sprite? glyph)
    {
        if (!iconImage.IsAlive()) return;
        if (glyph != null) iconImage.Sprite = glyph;
        iconImage.Enabled = glyph != null;
    }

    protected override void ShowKey(string text)
    {
        bool isShown = text != "";
        if (keyboardText.IsAlive()) (keyboardText.Text, keyboardText.Enabled) = (text, isShown);
        if (!keyboardBackground.IsAlive()) return;
        keyboardBackground.Enabled = isShown;
        if (isShown) Layout.Now(keyboardBackground.Rect);
    }
}
