using Everglow.Engine.Ui;

namespace Everglow.Toolbox;

/// <summary>A swatch that opens a field of all colours under itself.</summary>
[ForArchives]
public sealed class ColorPicker : Component
{
    /// <summary>Shows the colour; by default the image of its own object.</summary>
    public Image? image;

    SceneObject? gradientGO;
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
        bool wasOpen = gradientGO.IsAlive();
        ColorGradient.NewWindowOpened.Raise();
        if (wasOpen) return;
        gradientGO = Templates.Make("PlayerCustomization/ColorGradient", Transform);
        if (gradientGO?.Get<ColorGradient>() is { } field) field.callback = ColorChosen;
    }

    void ColorChosen(Color color)
    {
        Show(color);
        updateColor?.Invoke();
    }
}
