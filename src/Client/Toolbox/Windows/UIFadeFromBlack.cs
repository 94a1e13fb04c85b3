namespace Everglow.Toolbox;

/// <summary>Marks what appears out of the black screen.</summary>
public sealed class UIFadeFromBlack : Component;
