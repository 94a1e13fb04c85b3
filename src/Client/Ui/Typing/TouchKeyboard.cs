namespace Everglow.Ui;

/// <summary>Holds the keyboard on the screen; a desktop has none.</summary>
public static class TouchKeyboard
{
    public static ITouchKeyboard? Device { get; set; }
}
