namespace Everglow.Ui;

/// <summary>Gives access to the on-screen keyboard; a desktop has none.</summary>
public static class TouchKeyboard
{
    public static ITouchKeyboard? Device { get; set; }
}
