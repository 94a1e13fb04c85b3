namespace Everglow.Settings;

/// <summary>Wishes about the picture that go beyond what is drawn now; kept for what will heed them.</summary>
public static class EngineQuality
{
    /// <summary>How often textures are halved: 0 is their full size.</summary>
    public static int GlobalTextureMipmapLimit { get; set; }
    /// <summary>How many bones move one point of a figure.</summary>
    public static int SkinWeights { get; set; } = 4;
    /// <summary>Samples for each pixel, 0 for one.</summary>
    public static int AntiAliasing { get; set; }
}
