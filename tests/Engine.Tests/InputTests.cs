/*
 * Checks how raw device events turn into the state of keys, actions, sticks and fingers.
 * FakeDevices stands for the hardware: a test reports presses, moves and plugs through it, and
 * Frame then runs one frame, after which the controls show what happened. State condenses a button
 * into a few signs, so a series of frames can be compared as text. Devices and Binding are static
 * and outlive a test, so handlers and settings made on them are taken back at the end.
 */
using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public class InputTests
{
    readonly Host host = new(HostOptions.Headless);

    void Frame() => host.RunFrame(0.02f);

    static string State(ButtonControl control) => State(control.WentDown, control.CameUp, control.IsDown);
    static string State(BoundAction action) => State(action.WentDown, action.CameUp, action.IsDown);
    /// <summary>
    /// Gives d for a press, u for a release and + for being down at the end of the frame. A quick
    /// tap within one frame is thus du, and a key that is just held is +.
    /// </summary>
    static string State(bool wentDown, bool cameUp, bool isDown) => (wentDown ? "d" : "") + (cameUp ? "u" : "") + (isDown ? "+" : "");

    /// <summary>Each word is a frame: + presses, - releases.</summary>
    [Theory]
    [InlineData("+ . - .", "d+ + u _")]
    [InlineData("+- . +- .", "du _ du _")]
    [InlineData("+ -+ - .", "d+ du+ u _")]
    public void Key_presses_are_reported_for_the_whole_frame(string frames, string expected)
    {
        var seen = new List<string>();
        foreach (string frame in frames.Split(' '))
        {
            // Reports all events of the word before the single frame that follows. In "-+" the
            // held key is let go and pressed again within a frame, which must give du+ and not
            // look like a key held throughout.
            foreach (char happening in frame)
                if (happening == '+') FakeDevices.Press("e");
                else if (happening == '-') FakeDevices.Release("<Keyboard>/E");
            Frame();
            // The key by its number and the control by its path must agree. Presses use the short
            // name and releases a path with a capital E, so both spellings have to reach the same
            // key.
            Assert.Equal(State(Devices.Keyboard[Key.E]), State(Controls.Read("<Keyboard>/e")));
            seen.Add(State(Devices.Keyboard["e"]) is { Length: > 0 } state ? state : "_");
        }
        Assert.Equal(expected, string.Join(' ', seen));
    }

    /// <summary>
    /// These numbers are fixed, so a new key must not shift the others. The digits run from 1 at 41
    /// to 9 and end with 0 at 50. A path is the name of the key with a small first letter, hence
    /// iMESelected, but a digit is just its number.
    /// </summary>
    [Theory]
    [InlineData(Key.Space, 1, "space")]
    [InlineData(Key.Equals, 14, "equals")]
    [InlineData(Key.A, 15, "a")]
    [InlineData(Key.Digit1, 41, "1")]
    [InlineData(Key.Digit0, 50, "0")]
    [InlineData(Key.Escape, 60, "escape")]
    [InlineData(Key.Pause, 76, "pause")]
    [InlineData(Key.Numpad0, 84, "numpad0")]
    [InlineData(Key.F12, 105, "f12")]
    [InlineData(Key.IMESelected, 111, "iMESelected")]
    [InlineData(Key.MediaForward, 126, "mediaForward")]
    public void Keys_have_the_numbers_of_stored_settings(Key key, int number, string path)
    {
        Assert.Equal(number, (int)key);
        Assert.Equal(path, Keyboard.NameOf(key));
        Assert.Equal(key, Keyboard.Find(path));
    }

    /// <summary>
    /// Words are split at capitals and slashes, and a number is split from the word before it, as
    /// in Numpad 5, while F11 stays whole.
    /// </summary>
    [Theory]
    [InlineData("<Keyboard>/leftArrow", "Left Arrow")]
    [InlineData("<Keyboard>/e", "E")]
    [InlineData("<Keyboard>/1", "1")]
    [InlineData("<Keyboard>/f11", "F11")]
    [InlineData("<Keyboard>/numpad5", "Numpad 5")]
    [InlineData("<Gamepad>/buttonSouth", "Button South")]
    [InlineData("<Gamepad>/dpad/up", "Dpad Up")]
    public void Controls_have_readable_names(string path, string name) => Assert.Equal(name, Controls.Name(path));

    [Fact]
    public void An_action_uses_all_its_controls_and_the_players_key_bindings()
    {
        var map = new ActionMap("Player") { Enabled = true };
        var jump = map.Add("Jump", "<Keyboard>/space", "<Gamepad>/buttonSouth");
        int performed = 0, rebound = 0;
        jump.Performed.Add(() => performed++);
        Action count = () => rebound++;
        Binding.Rebound.Add(count);
        // Lets a frame pass with the keys up, so that the press below comes after the map was
        // enabled and not along with it.
        Frame();

        FakeDevices.Press("space");
        Frame();
        Assert.Equal("d+", State(jump));
        // The action is down while at least one of its controls is. The second button therefore
        // brings no new press, and letting go of space brings no release; Performed is raised once
        // for the whole overlap.
        FakeDevices.Press("<Gamepad>/buttonSouth");
        Frame();
        Assert.Equal("+", State(jump));
        FakeDevices.Release("space");
        Frame();
        Assert.Equal("+", State(jump));
        FakeDevices.Release("<Gamepad>/buttonSouth");
        Frame();
        Assert.Equal("u", State(jump));
        Assert.Equal(1, performed);

        // The override takes the place of the path: space no longer counts and j does. Path keeps
        // the original value, and Effective tells which one is in use.
        jump.Bindings[0].Override = "<Keyboard>/j";
        FakeDevices.Press("space");
        Frame();
        Assert.Equal("", State(jump));
        FakeDevices.Press("j");
        Frame();
        Assert.Equal("d+", State(jump));
        Assert.Equal(("<Keyboard>/space", "<Keyboard>/j", 1), (jump.Bindings[0].Path, jump.Bindings[0].Effective, rebound));
        // Rebound is static, so the handler would otherwise go on counting in other tests. Keeping
        // it in a variable makes it possible to remove the same delegate.
        Binding.Rebound.Remove(count);
    }

    [Fact]
    public void Buttons_pressed_before_a_map_was_enabled_are_not_reported()
    {
        var map = new ActionMap("UI");
        var submit = map.Add("Submit", "<Keyboard>/enter");
        FakeDevices.Press("enter");
        Frame();
        // This question looks at the controls themselves and works while the map is disabled. The
        // argument narrows it to one kind of device.
        Assert.True(submit.AnyControlWentDown());
        Assert.True(submit.AnyControlWentDown("Keyboard"));
        Assert.False(submit.AnyControlWentDown("Gamepad"));
        // Enter is already held here. Neither this press nor its release may be reported, and the
        // action starts afresh with the next press.
        map.Enabled = true;
        Frame();
        Assert.Equal("", State(submit));
        FakeDevices.Release("enter");
        Frame();
        Assert.Equal("", State(submit));
        FakeDevices.Press("enter");
        Frame();
        Assert.Equal("d+", State(submit));
        // Disabling clears the state at once, without a frame, though the key is still held.
        map.Enabled = false;
        Assert.Equal("", State(submit));

        // Enabled by posted work, before the same frame reads its keys.
        FakeDevices.Release("enter");
        Frame();
        host.Post(() => map.Enabled = true);
        FakeDevices.Press("enter");
        FakeDevices.Release("enter");
        Frame();
        // The same tap would give du on a map that was already enabled.
        Assert.Equal("", State(submit));
    }

    [Fact]
    public void Four_keys_or_a_stick_make_a_direction()
    {
        var move = new ActionMap("Player") { Enabled = true }.Add("Move", "<Gamepad>/leftStick")
            .AddDirection("<Keyboard>/w", "<Keyboard>/s", "<Keyboard>/a", "<Keyboard>/d");
        FakeDevices.Press("w");
        FakeDevices.Press("d");
        Frame();
        // Up and right together would be (1, 1) with a length of 1.41. The direction is scaled to
        // length 1, so each part is the root of 0.5, about 0.707.
        Assert.Equal(MathF.Sqrt(0.5f), move.Value.X, 3);
        Assert.Equal(MathF.Sqrt(0.5f), move.Value.Y, 3);
        FakeDevices.Release("w");
        FakeDevices.Release("d");
        FakeDevices.Stick(true, new(-0.8f, 0));
        Frame();
        // A stick is passed on as it is, so a tilt of 0.8 is not stretched to 1.
        Assert.Equal(new Vector2(-0.8f, 0), move.Value);
        // Each side of a stick can also be read as a button.
        Assert.True(Controls.Read("<Gamepad>/leftStick/left").WentDown);
    }

    [Fact]
    public void Devices_report_when_they_are_connected_disconnected_and_used()
    {
        var heard = new List<string>();
        Action<(Device Device, bool Came)> changed = it => heard.Add((it.Came ? "+" : "-") + it.Device.Kind);
        Action<Device> used = device => heard.Add(device.Kind);
        Devices.Changed.Add(changed);
        Devices.Used.Add(used);
        try
        {
            FakeDevices.Plug(GamepadFamily.PlayStation);
            FakeDevices.Stick(true, new(0.04f, 0));
            FakeDevices.Press("<Gamepad>/start");
            FakeDevices.Press("e");
            FakeDevices.Move(new(5, 5));
            // The touchscreen is announced with its first touch, so its +Touchscreen comes before
            // its use.
            FakeDevices.Touch(3, new(9, 9), true);
            Frame();
            Assert.Equal(GamepadFamily.PlayStation, Devices.Gamepad?.Family);
            FakeDevices.Unplug();
            Frame();
            Assert.Null(Devices.Gamepad);
            // The button was never released. Unplugging lets it go, and its path can still be read
            // without a gamepad.
            Assert.False(Controls.Read("<Gamepad>/start").IsDown);
            Assert.Equal("+Gamepad Gamepad Keyboard Keyboard Mouse +Touchscreen Touchscreen -Gamepad", string.Join(' ', heard));
        }
        finally
        {
            Devices.Changed.Remove(changed);
            Devices.Used.Remove(used);
        }
    }

    [Fact]
    public void The_mouse_can_act_as_a_finger()
    {
        Devices.MouseIsFinger = true;
        try
        {
            FakeDevices.Move(new(10, 20));
            Frame();
            // A mouse that moves without a button is no finger, so there is no touchscreen yet.
            Assert.Null(Devices.Touch);
            FakeDevices.Press("<Mouse>/leftButton");
            FakeDevices.Move(new(30, 40));
            Frame();
            var finger = Devices.Touch!.Primary!;
            // Press and move fall into one frame, and the finger reports the last position, not
            // the one where it went down.
            Assert.Equal((true, true, new Vector2(30, 40)), (finger.WentDown, finger.IsDown, finger.Position));
            // The button has become the finger and must not count a second time as a mouse click.
            Assert.False(Devices.Mouse.Left.IsDown);
            FakeDevices.Release("<Mouse>/leftButton");
            Frame();
            Assert.True(finger.CameUp);
            // The finger stays for the one frame in which it came up, and the next frame removes
            // it while the touchscreen remains.
            Frame();
            Assert.Null(Devices.Touch.Primary);
        }
        finally { Devices.MouseIsFinger = false; }
    }

    [Fact]
    public void Losing_the_focus_releases_all_buttons()
    {
        FakeDevices.Press("w");
        Frame();
        // No release is reported by the device and no frame follows, so the loss of focus itself
        // has to let go of the key.
        host.FocusChanged.Raise(false);
        Assert.False(Devices.Keyboard[Key.W].IsDown);
    }
}
