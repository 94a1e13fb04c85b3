namespace Everglow.AudioFx;

/// <summary>How each channel of sounds behaves.</summary>
public static class AudioChannelSettings
{
    static readonly Channel Missing = new();

    public static Channel Get(SoundChannel channel) => Missing;

    /// <summary>The key under which the player's volume is stored.</summary>
    public static string VolumeKey(SoundChannel channel) => Get(channel).settingsKey is { Length: > 0 } key ? key : $"{channel}Volume";

    /// <summary>One channel's entry.</summary>
    public sealed class Channel
    {
        public string settingsKey = "";
        /// <summary>For players who never moved the slider.</summary>
        public float defaultVolume = 0.5f;
    }
}
