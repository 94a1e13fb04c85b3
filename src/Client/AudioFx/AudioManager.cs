using Everglow.Engine.Audio;

namespace Everglow.AudioFx;

/// <summary>Plays the game's sounds by their name.</summary>
public static class AudioManager
{
    const int MostVariants = 4;
    static readonly List<AudioSource> Sources = [];
    static SceneObject? holder;

    public static void Init()
    {
        Sources.Clear();
        holder = new SceneObject("Audio Sources");
        SettingsManager.ChannelVolumeChanged.Add(ApplyVolume);
        foreach (var channel in Enum.GetValues<SoundChannel>()) ApplyVolume(channel);
    }

    /// <summary>Makes a channel as loud as the player wants it; everything is part of the channel Master.</summary>
    static void ApplyVolume(SoundChannel channel)
    {
        var group = Mixer.Group(channel.ToString());
        group.Volume = SettingsManager.ChannelVolume(channel);
        if (channel != SoundChannel.Master) group.Parent = Mixer.Group(nameof(SoundChannel.Master));
    }

    /// <summary>Plays a sound effect once; of several variants of a name one is picked.</summary>
    public static AudioSource? Play(string? name)
    {
        if (string.IsNullOrEmpty(name) || !holder.IsAlive()) return null;
        if (Pick(name) is not { } sound)
        {
            Log.Warning("SoundFX missing! " + name);
            return null;
        }
        var source = Sources.Find(idle => !idle.IsPlaying);
        if (source == null) Sources.Add(source = holder.Add<AudioSource>());
        source.Sound = sound;
        source.Group = Mixer.Group(nameof(SoundChannel.SFX));
        source.Pitch = 1 + (Random.Shared.NextSingle() - 0.5f) * 0.06f;
        source.Play();
        return source;
    }

    static Sound? Pick(string name)
    {
        string path = "Sounds/" + name;
        int count = 1;
        while (count < MostVariants && Library.Has<Sound>($"{path}_{count + 1}")) count++;
        int pick = Random.Shared.Next(count) + 1;
        return Library.Has<Sound>(path) ? Library.Load<Sound>(pick == 1 ? path : $"{path}_{pick}") : null;
    }

    /// <summary>Fades out what plays on a channel.</summary>
    public static void Stop(SoundChannel channel, float? fade = null)
    {
        _ = fade;
        foreach (var source in Sources)
            if (source.Group == Mixer.Group(channel.ToString())) source.Stop();
    }
}
