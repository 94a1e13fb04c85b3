using Everglow.Engine.Graphics;
using Everglow.Engine.Text;

namespace Everglow.Input;

/// <summary>Shows the button or the key of an action in the world.</summary>
[ForArchives]
public sealed class InputActionIconSprite : InputActionSign
{
    /// <summary>The component's own renderer unless another is set.</summary>
    public SpriteRenderer? iconRenderer;
    public WorldText? keyboardText;
    public SpriteRenderer? keyboardBackground;
    /// <summary>How much wider than the text its background is, in world units.</summary>
    public float keyboardBgPaddingX = 0.25f;

    protected override void OnCreated() => iconRenderer ??= Object.Get<SpriteRenderer>();

    protected override void ShowGlyph(Sprite? glyph)
    {
        if (!iconRenderer.IsAlive()) return;
        if (glyph != null) iconRenderer.Sprite = glyph;
        iconRenderer.Enabled = glyph != null;
    }

    protected override void ShowKey(string text)
    {
        bool isShown = text != "";
        if (keyboardText.IsAlive()) (keyboardText.Text, keyboardText.Enabled) = (text, isShown);
        if (!keyboardBackground.IsAlive()) return;
        keyboardBackground.Enabled = isShown;
        if (isShown) ResizeKeyboardBackground();
    }

    void ResizeKeyboardBackground()
    {
        if (keyboardText.IsAlive() && keyboardBackground is { Mode: not DrawMode.Simple } background)
            background.Size = background.Size with { X = keyboardText.Measure().X + keyboardBgPaddingX };
    }
}
