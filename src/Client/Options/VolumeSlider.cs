/*
 * Ties a slider and a mute button to the stored volume of one channel. Each move of the slider
 * goes through OnChanged into the settings, also when ToggleMute causes it. A second setting keeps
 * the level to return to, which is taken from valueBeforeMove when the player drags down to zero.
 */
using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Settings;

namespace Everglow.Options;

/// <summary>Sets the volume of a channel, and mutes it.</summary>
public sealed class VolumeSlider : Component, IPointerEnter, IPointerUp
{
    /// <summary>
    /// Anything up to this counts as silence: a slider at 0.0005 is set to 0.
    /// </summary>
    const float MutedThreshold = 0.001f;

    public SoundChannel channel;
    [Required] public Slider slider = null!;
    public Button? muteButton;
    public Image? muteIcon;
    public Sprite? mutedSprite, unmutedSprite;

    /// <summary>
    /// The last audible level before the current drag. OnChanged leaves it alone, so dragging from
    /// 0.6 through 0.1 to 0 still restores 0.6.
    /// </summary>
    float valueBeforeMove;
    /// <summary>
    /// True only while ToggleMute sets the slider to 0, so that OnChanged does not overwrite the
    /// level just stored.
    /// </summary>
    bool muting;

    protected override void OnStart()
    {
        Refresh();
        slider.Changed.Add(OnChanged);
        muteButton?.Clicked.Add(ToggleMute);
    }

    protected override void OnEnabled() => Hear(SettingsManager.AllReset, Refresh);

    void Refresh()
    {
        UIOptionSlider.Show(slider, SettingsManager.ChannelVolume(channel));
        valueBeforeMove = slider.Value;
        ShowIcon();
    }

    void OnChanged(float value)
    {
        var volume = SettingsManager.ChannelVolume(channel);
        // Copied before Set, which changes the same setting; it tells a fall to zero from a slider
        // that was there already.
        float old = volume;
        if (value is > 0 and <= MutedThreshold)
        {
            value = 0;
            // Silent, or this method would be called again from within itself.
            slider.SetSilently(0);
        }
        volume.Set(value, true, true, true);
        if (old > 0 && value == 0 && !muting && valueBeforeMove > MutedThreshold)
            SettingsManager.ChannelUnmuteVolume(channel).Set(valueBeforeMove, true, true, true);
        ShowIcon();
    }

    void ShowIcon()
    {
        if (muteIcon != null) muteIcon.Sprite = slider.Value <= MutedThreshold ? mutedSprite : unmutedSprite;
    }

    /// <summary>Mutes the channel, or restores its previous volume.</summary>
    [Bindable]
    public void ToggleMute()
    {
        // At zero the slider returns to this level, or to the channel's default if this is itself
        // silent.
        var unmute = SettingsManager.ChannelUnmuteVolume(channel);
        if (slider.Value > 0)
        {
            unmute.Set(slider.Value, true, true, true);
            muting = true;
            slider.Value = 0;
            muting = false;
        }
        else slider.Value = unmute > MutedThreshold ? unmute : SettingsManager.ChannelVolume(channel).Default;
        valueBeforeMove = slider.Value;
    }

    public void OnPointerEnter(PointerEvent e) => Remember();
    public void OnPointerUp(PointerEvent e) => Remember();

    void Remember()
    {
        // Zero is not remembered, so letting go at the bottom keeps the earlier level.
        if (slider.Value > MutedThreshold) valueBeforeMove = slider.Value;
    }
}
