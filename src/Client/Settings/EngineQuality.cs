namespace Everglow.Settings;

/// <summary>Settings of the display quality that the engine does not use yet.</summary>
public static class EngineQuality
{
    /// <summary>How many times textures are halved: 0 is their full size.</summary>
    public static int GlobalTextureMipmapLimit { get; set; }
    /// <summary>How many bones can move one vertex of a figure.</summary>
    public static int SkinWeights { get; set; } = 4;
    /// <summary>Samples for each pixel; 0 for one.</summary>
    public static int AntiAliasing { get; set; }
}
