using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Client.Tests.Audio;

/// <summary>Every press plays one click sound, whichever device it comes from.</summary>
public sealed class ButtonSoundTests : SoundTestBase
{
    readonly UiRect screen;

    public ButtonSoundTests()
    {
        screen = new SceneObject("Screen").Add<UiRect>();
        screen.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
    }

    /// <summary>A window with one button that covers it.</summary>
    (SceneObject Window, Button Button) Window(Action<UIButtonSoundGroup>? change = null)
    {
        var window = new SceneObject("Window", screen) { IsActive = false };
        change?.Invoke(window.Add<UIButtonSoundGroup>());
        window.Add<UiRect>();
        var button = AddButton(window);
        window.IsActive = true;
        Frames(2);
        return (window, button);
    }

    static Button AddButton(SceneObject window)
    {
        var it = new SceneObject("Button", window.Transform);
        it.Add<UiRect>().SetSize(0, 400);
        ((UiRect)it.Transform).SetSize(1, 400);
        it.Add<Image>();
        return it.Add<Button>();
    }

    void Press(string how, Button button)
    {
        var middle = new Vector2(host.Options.Width, host.Options.Height) / 2;
        switch (how)
        {
            case "mouse":
                FakeDevices.Move(middle);
                Frames(1);
                FakeDevices.Press("<Mouse>/leftButton");
                Frames(1);
                FakeDevices.Release("<Mouse>/leftButton");
                break;
            case "finger":
                FakeDevices.Touch(1, middle, true);
                Frames(1);
                FakeDevices.Touch(1, middle, false);
                break;
            case "controller": UIGamepadNav.Press(button); break;
            default: UiEvents.Send<ISubmit>(button.Object, new()); break;
        }
        Frames(1);
    }

    static string Heard => string.Join(" ", ChannelPlayer.Live.Select(it => it.Clip!.Name["SFX_".Length..].TrimEnd('2', '3', '_')));

    [Theory]
    [InlineData("mouse", UIButtonSound.PlayOn.Click)]
    [InlineData("mouse", UIButtonSound.PlayOn.PointerDown)]
    [InlineData("finger", UIButtonSound.PlayOn.Click)]
    [InlineData("finger", UIButtonSound.PlayOn.PointerDown)]
    [InlineData("controller", UIButtonSound.PlayOn.Click)]
    [InlineData("controller", UIButtonSound.PlayOn.PointerDown)]
    [InlineData("key", UIButtonSound.PlayOn.Click)]
    [InlineData("key", UIButtonSound.PlayOn.PointerDown)]
    public void A_press_clicks_once_even_if_it_closes_the_window(string how, UIButtonSound.PlayOn when)
    {
        var (window, button) = Window(group => group.playOn = when);
        int pressed = 0;
        button.Clicked.Add(() =>
        {
            pressed++;
            button.Interactable = false;
            window.DestroyNow();
        });
        Press(how, button);
        Assert.Equal((1, "Button_Click_Minimal"), (pressed, Heard));
    }

    [Fact]
    public void Rows_added_later_click_too_and_disabled_controls_are_silent()
    {
        var (window, first) = Window(group => group.soundSlot = UIButtonSound.SoundSlot.Menu);
        first.Interactable = false;
        Press("controller", first);
        Assert.Equal("", Heard);
        var row = AddButton(window);
        Press("mouse", row);
        Assert.Equal("Button_Click", Heard);
    }

    [Fact]
    public void A_group_inside_another_sets_the_sounds_of_its_own_part()
    {
        var (window, _) = Window(_ => { });
        var tool = new SceneObject("Tool", window.Transform);
        tool.Add<UiRect>();
        tool.Add<UIButtonSoundGroup>().soundOverride = " ";
        var button = AddButton(tool);
        window.Get<UIButtonSoundGroup>()!.Apply();
        Press("mouse", button);
        Assert.Equal("", Heard);
    }
}
