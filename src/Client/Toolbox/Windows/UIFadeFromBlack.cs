namespace Everglow.Toolbox;

/// <summary>Marks an object that appears while the screen fades from black.</summary>
public sealed class UIFadeFromBlack : Component;
