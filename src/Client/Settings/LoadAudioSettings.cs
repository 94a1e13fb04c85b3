using Everglow.Audio;
using Everglow.Engine.Audio;

namespace Everglow.Settings;

/// <summary>Applies the player's volumes to the mixer, and mutes the game while its window is not the active one.</summary>
public sealed class LoadAudioSettings : Component
{
    // Music is lowered by 4 dB while a jingle plays, and then slowly comes back.
    const float BeneathJingles = 0.63f, Back = 1.5f, Again = 0.4f;

    public float focusFadeDuration = 0.5f;
    Routine? focusFade;

    public static void ApplyVolume(SoundChannel channel) => AudioManager.SetMixerVolume(channel, SettingsManager.ChannelVolume(channel));

    protected override void OnEnabled()
    {
        foreach (var channel in Enum.GetValues<SoundChannel>()) ApplyVolume(channel);
        Hear(SettingsManager.ChannelVolumeChanged, ApplyVolume);
        // The fade of an earlier scene may have ended half-way with it.
        Mixer.Volume = Host.Current.HasFocus || !SettingsManager.SoundOnlyWhenFocused || !Platform.IsDesktop ? 1 : 0;
        Hear(Host.Current.FocusChanged, OnFocus);
    }

    protected override void OnUpdate()
    {
        if (AudioManager.ChannelGroup(SoundChannel.Music) is not { } music) return;
        music.Gain = AudioManager.Count(SoundChannel.Jingle) > 0
            ? MathF.Max(BeneathJingles, music.Gain - Back * Clock.UnscaledDelta)
            : MathF.Min(1, music.Gain + Again * Clock.UnscaledDelta);
    }

    void OnFocus(bool hasFocus)
    {
        if (!SettingsManager.SoundOnlyWhenFocused || !Platform.IsDesktop) return;
        focusFade?.Stop();
        focusFade = Run(AudioFade.Value(Mixer.Volume, hasFocus ? 1 : 0, focusFadeDuration, volume => Mixer.Volume = volume, true));
    }
}
