using System.Numerics;
using Everglow.Audio;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Options;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Client.Tests.Options;

/// <summary>Controls that change settings, and the phone's keyboard.</summary>
public sealed class OptionTests : IDisposable
{
    readonly Host host = new(HostOptions.Headless);

    public OptionTests()
    {
        Log.ToConsole = false;
    }

    public void Dispose() => TouchKeyboard.Device = null;

    void Frames(int count)
    {
        for (int i = 0; i < count; i++) host.RunFrame(0.02f);
    }

    [Fact]
    public void Unmuting_restores_the_volume_from_before_it_was_dragged_to_zero()
    {
        SettingsManager.ChannelVolume(SoundChannel.Music).Set(0.8f, true, false, true);
        var it = new SceneObject("Volume") { IsActive = false };
        var (slider, volume) = (it.Add<Slider>(), it.Add<VolumeSlider>());
        (volume.slider, volume.channel) = (slider, SoundChannel.Music);
        it.IsActive = true;
        Frames(2);

        UiEvents.Send<IPointerEnter>(it, new());
        slider.Value = 0.3f;
        slider.Value = 0.0005f;
        Assert.Equal(0, SettingsManager.ChannelVolume(SoundChannel.Music).value);
        volume.ToggleMute();
        Assert.Equal(0.8f, slider.Value);
        volume.ToggleMute();
        volume.ToggleMute();
        Assert.Equal(0.8f, SettingsManager.ChannelVolume(SoundChannel.Music).value);
    }

    [Fact]
    public void A_toggle_stores_nothing_before_the_player_uses_it()
    {
        var it = new SceneObject("Switch") { IsActive = false };
        var (toggle, option) = (it.Add<Toggle>(), it.Add<UIOptionToggle>());
        (option.tog, option.prefName) = (toggle, SettingsManager.ShowNameTagHealthBars.playerPref);
        toggle.Changed.Add(_ => option.ToggleChanged());
        toggle.IsOn = true;
        Assert.False(SettingsManager.ShowNameTagHealthBars);
        it.IsActive = true;
        Frames(1);
        Assert.False(toggle.IsOn);
        toggle.IsOn = true;
        Assert.True(SettingsManager.ShowNameTagHealthBars);
    }

    [Fact]
    public void A_slider_covers_the_range_of_its_setting()
    {
        var size = new Setting<float>("size", 20) { Range = (10, 30) };
        try
        {
            var it = new SceneObject("Slide") { IsActive = false };
            var (slider, option) = (it.Add<Slider>(), it.Add<UIOptionSlider>());
            (option.slider, option.pref) = (slider, size.playerPref);
            slider.Changed.Add(_ => option.OnValueChanged());
            it.IsActive = true;
            Assert.Equal(0.5f, slider.Share);
            slider.Share = 1;
            Assert.Equal(30, size.value);
        }
        finally { Setting<float>.settings.Remove(size); }
    }

    [Theory]
    [InlineData(48, 1008, 0, 960)]         // a bar that is always there does not belong to the keyboard
    [InlineData(-1, -1, 700.5f, 700)]
    [InlineData(-1, -1, 701.5f, 702)]
    public void The_keyboards_height_is_what_it_adds_to_the_covered_area(int closedGap, int openGap, float says, int expected)
    {
        var keyboard = new FakeKeyboard { Height = says, Gap = closedGap };
        TouchKeyboard.Device = keyboard;
        var height = new SceneObject("Chat").Add<UIKeyboardHeight>();
        Frames(1);
        (keyboard.IsVisible, keyboard.Gap) = (true, openGap);
        Frames(5);
        Assert.Equal(expected, height.HeightPixels);
        Assert.False(height.IsSettled);
        Frames(14);
        Assert.Equal((true, expected), (height.IsSettled, height.StableHeightPixels));
        Assert.Equal(expected, Store.GetInt($"UIKeyboardHeight_{Screen.Height}"));
        keyboard.IsVisible = false;
        Frames(1);
        Assert.Equal((false, 0, expected), (height.IsOpen, height.StableHeightPixels, height.ExpectedHeightPixels));
    }

    sealed class FakeKeyboard : ITouchKeyboard
    {
        public int Gap;
        public bool EditsInPlace => false;
        public bool IsVisible { get; set; }
        public float Height { get; init; }
        public string Text { get; set; } = "";
        public KeyboardStatus Status => KeyboardStatus.Visible;
        public void Open(KeyboardRequest request) { }
        public void Close() { }
        public void MeasureGap(Action<int> answer)
        {
            if (Gap < 0) throw new NotSupportedException("no window");
            answer(Gap);
        }
    }

    [Fact]
    public void An_element_keeps_its_size_at_any_UI_scale()
    {
        var root = new SceneObject("Canvas");
        root.Add<UiRect>();
        var scaler = root.Add<CanvasScaler>();
        root.Add<Canvas>();
        var it = new SceneObject("Plate", root.Transform);
        it.Add<UiRect>();
        it.Add<CanvasScaleCompensator>().baselineReferenceHeight = 1080;
        scaler.Reference = new(1920, 1080);
        Frames(2);
        Assert.Equal(Vector3.One, it.Transform.Scale);
        scaler.Reference = new(1920, 2160);
        Frames(2);
        Assert.Equal(2, it.Transform.Scale.X, 0.01f);
    }
}
