using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Input;
using Everglow.Settings;

namespace Everglow.Client.Tests.Input;

/// <summary>Key and button bindings that players can change.</summary>
public sealed class KeyBindingTests
{
    readonly GameInput input = new SceneObject("Input").Add<GameInput>();

    static KeyBindingEntry Entry(string id) => KeyBindings.FindById(id)!;
    string KeyPath(string action) => input.inputActions.Player.Get(action)!.Bindings[0].Effective;

    [Fact]
    public void Every_binding_starts_with_the_default_key_of_its_action()
    {
        Assert.Distinct(KeyBindings.Entries.Select(entry => entry.CurrentKey));
        foreach (var entry in KeyBindings.Entries)
        {
            if (entry.ActionName != null) Assert.Equal("<Keyboard>/" + KeyBindings.PathName(entry.DefaultKey), KeyPath(entry.ActionName));
            if (entry.LegacyAction >= 0) Assert.Equal(entry.DefaultKey, InputManager.GetActionKeys((InputAction)entry.LegacyAction)![0]);
        }
        Assert.Equal((19, 41, 94, 126), ((int)Key.E, (int)Key.Digit1, (int)Key.F1, (int)Key.MediaForward));
        Assert.Equal((46, 50, 4), ((int)InputAction.Spell_6, (int)InputAction.UI_Toggle_Map, (int)InputAction.Jump));
    }

    [Fact]
    public void Choosing_a_key_that_is_used_swaps_the_two()
    {
        Assert.True(KeyBindings.TryRebind(Entry("skill2"), Key.Digit1, out _));
        Assert.Equal((Key.Digit2, Key.Digit1), (Entry("skill1").CurrentKey, Entry("skill2").CurrentKey));
        Assert.Equal((42, 41), (Store.GetInt("ctl_key_skill1"), Store.GetInt("ctl_key_skill2")));
        Assert.Equal(("<Keyboard>/2", "<Keyboard>/1"), (KeyPath("Skill1"), KeyPath("Skill2")));
        Assert.Equal([Key.Digit2], InputManager.GetActionKeys(InputAction.Spell_1)!);

        // The next start of the game loads the same keys.
        SettingsManager.Restart();
        KeyBindings.ApplyAll();
        Assert.Equal("<Keyboard>/1", KeyPath("Skill2"));

        KeyBindings.TryRebind(Entry("skill1"), Key.Digit1, out _);
        Assert.Null(input.inputActions.Player.Get("Skill1")!.Bindings[0].Override);
        Assert.Equal([Key.Digit1, Key.Numpad1], InputManager.GetActionKeys(InputAction.Spell_1)!);
        Assert.Equal(Key.Digit2, Entry("skill2").CurrentKey);
    }

    [Theory]
    [InlineData("jump", Key.W, "Reserved")]
    [InlineData("jump", Key.Slash, "Reserved")]
    [InlineData("jump", Key.C, "Reserved")]                 // reserved for the character window
    [InlineData("jump", Key.Numpad1, "Reserved")]           // also uses the first skill
    [InlineData("jump", Key.None, "That key can't be used.")]
    [InlineData("nothing", Key.T, "No binding selected.")]
    [InlineData("jump", Key.Space, null)]
    public void Some_keys_cannot_be_chosen(string id, Key key, string? expected)
    {
        Assert.Equal(expected == null, KeyBindings.TryRebind(KeyBindings.FindById(id), key, out string? error));
        Assert.Equal(expected, error);
        Assert.False(Store.Has("ctl_key_jump"));
    }

    [Fact]
    public void Choosing_a_button_that_is_used_swaps_the_two()
    {
        Assert.True(KeyBindings.TryRebindPad(Entry("interact"), "buttonSouth", out _));
        Assert.Equal(("buttonSouth", "buttonNorth"),
            (KeyBindings.GamepadControlOf(Entry("interact")), KeyBindings.GamepadControlOf(Entry("jump"))));
        // The quest tracker's own button cannot be changed, so there is no swap.
        KeyBindings.ResetPadToDefaults();
        Assert.True(KeyBindings.TryRebindPad(Entry("questTracker"), "buttonNorth", out _));
        Assert.Equal(("buttonNorth", "buttonNorth"),
            (KeyBindings.GamepadControlOf(Entry("questTracker")), KeyBindings.GamepadControlOf(Entry("interact"))));
        Assert.False(KeyBindings.TryRebindPad(Entry("jump"), "start", out string? error));
        Assert.Equal("Reserved", error);
        Assert.False(KeyBindings.TryRebindPad(Entry("openOptions"), "buttonSouth", out error));
        Assert.Equal("No binding selected.", error);
        // These have fixed uses.
        foreach (string control in (string[])["select", "leftTrigger", "rightShoulder"])
        {
            Assert.False(KeyBindings.TryRebindPad(Entry("jump"), control, out error));
            Assert.Equal("Reserved", error);
        }
        Assert.True(KeyBindings.TryRebindPad(Entry("skill1"), "rightShoulder", out _));
        KeyBindings.ResetPadToDefaults();
        Assert.All(KeyBindings.Entries, entry => Assert.Equal(-1, entry.SavedPad?.value ?? -1));
    }

    [Fact]
    public void Skills_swap_buttons_only_with_skills()
    {
        Assert.True(KeyBindings.TryRebindPad(Entry("skill2"), "buttonSouth", out _));
        string[] skills = [.. Enumerable.Range(1, 6).Select(i => KeyBindings.GamepadControlOf(Entry($"skill{i}"))!)];
        Assert.Equal(["buttonEast", "buttonSouth", "buttonWest", "buttonNorth", "leftShoulder", "rightShoulder"], skills);
        Assert.Equal("buttonSouth", KeyBindings.GamepadControlOf(Entry("jump")));
    }

    [Fact]
    public void Invalid_stored_numbers_count_as_no_choice()
    {
        Store.SetInt("ctl_key_jump", 9999);
        Store.SetInt("ctl_pad_jump", 11);
        SettingsManager.Restart();
        KeyBindings.ApplyAll();
        Assert.Equal((Key.Space, "buttonSouth"), (Entry("jump").CurrentKey, KeyBindings.GamepadControlOf(Entry("jump"))));
    }

    [Theory]
    [InlineData(Key.Digit7, "7")]
    [InlineData(Key.NumpadPlus, "Numpad Plus")]
    [InlineData(Key.Numpad5, "Numpad 5")]
    [InlineData(Key.RightCtrl, "Right Ctrl")]
    [InlineData(Key.F1, "F1")]
    [InlineData(Key.OEM1, "OEM1")]
    [InlineData(Key.None, "Unbound")]
    public void Keys_have_readable_names(Key key, string name) => Assert.Equal(name, KeyBindings.DisplayName(key));

    [Theory]
    [InlineData(Key.Q, 'a', "A")]
    [InlineData(Key.Semicolon, '\u00f6', "\u00d6")]
    [InlineData(Key.Slash, '-', "Minus")]
    [InlineData(Key.Slash, '\0', "Slash")]
    public void Keys_are_named_by_the_character_printed_on_them(Key key, char sign, string name) =>
        Assert.Equal(name, KeyBindings.DisplayName(key, sign));

    [Theory]
    [InlineData(GamepadConsole.PlayStation, "buttonSouth", "Cross")]
    [InlineData(GamepadConsole.NintendoSwitch, "buttonSouth", "B")]
    [InlineData(GamepadConsole.SteamDeck, "buttonSouth", "A")]
    [InlineData(GamepadConsole.Xbox, "dpad/up", "Dpad Up")]
    [InlineData(GamepadConsole.Xbox, null, "Unbound")]
    public void Buttons_have_the_icons_of_their_controller(GamepadConsole console, string? control, string name)
    {
        SettingsManager.ControllerType.Set((int)console, true, true, true);
        Assert.Equal(name, KeyBindings.GamepadDisplayName(control));
    }

    [Theory]
    [InlineData("/laugh", "Laugh")]
    [InlineData("//dance2", "Dance 2")]
    [InlineData("/42", "42")]
    [InlineData("", "Custom Emote 3")]
    public void Emote_keys_are_named_after_their_emote(string command, string name)
    {
        SettingsManager.SaveCustomEmote(3, command);
        Assert.Equal(name, Entry("emote3").DisplayName);
    }
}
