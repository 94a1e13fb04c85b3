using Everglow.Engine.Audio;

namespace Everglow.AudioFx;

/// <summary>Carries the player's volumes into the mixer, and silences the game while its window is not the active one.</summary>
public sealed class LoadAudioSettings : Component
{
    public float focusFadeDuration = 0.5f;
    Routine? focusFade;

    public static void ApplyVolume(SoundChannel channel) => AudioManager.SetMixerVolume(channel, SettingsManager.ChannelVolume(channel));

    protected override void OnEnabled()
    {
        foreach (var channel in Enum.GetValues<SoundChannel>()) ApplyVolume(channel);
        Hear(SettingsManager.ChannelVolumeChanged, ApplyVolume);
        Hear(Host.Current.FocusChanged, OnFocus);
    }

    void OnFocus(bool hasFocus)
    {
        if (!SettingsManager.SoundOnlyWhenFocused || !Platform.IsDesktop) return;
        focusFade?.Stop();
        focusFade = Run(AudioFade.Value(Mixer.Volume, hasFocus ? 1 : 0, focusFadeDuration, volume => Mixer.Volume = volume, true));
    }
}
