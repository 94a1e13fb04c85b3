using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Looks;

/// <summary>A swatch that opens a field of all colours under itself.</summary>
public sealed class ColorPicker : Component
{
    /// <summary>Shows the colour; by default the image of its own object.</summary>
    public Image? image;

    Action? updateColor;

    public Color currentColor { get; private set; }

    /// <param name="color">The colour to begin with.</param>
    /// <param name="update">Called when the player has chosen another one.</param>
    public void Init(Color color, Action? update = null)
    {
        Show(color);
        updateColor = update;
    }

    void Show(Color color)
    {
        currentColor = color;
        if ((image ?? Object.Get<Image>()) is { } shown) shown.Color = color;
    }

    /// <summary>Opens the field, or closes it. There is only one at a time.</summary>
    [Bindable]
    public void Click()
    {
        var open = ColorGradient.Open;
        open?.Close();
        if (open?.Transform.Parent == Transform) return;
        if (Templates.Make("PlayerCustomization/ColorGradient", Transform)?.Get<ColorGradient>() is not { } field) return;
        field.callback = color =>
        {
            Show(color);
            updateColor?.Invoke();
        };
    }
}
