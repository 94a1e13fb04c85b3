namespace Everglow.Toolbox;

/// <summary>Marks an object that appears while the screen fades from black.</summary>
[ForArchives]
public sealed class UIFadeFromBlack : Component;
