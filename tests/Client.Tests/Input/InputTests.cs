using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Client.Tests.Input;

/// <summary>Which part of the game has the input, the player's actions, and the button icons.</summary>
public sealed class InputTests : IDisposable
{
    readonly Host host = new(HostOptions.Headless);
    readonly GameInput input;
    readonly List<(InputAction Action, bool IsRelease)> actions = [];

    public InputTests()
    {
        Log.ToConsole = false;
        input = new SceneObject("Input").Add<GameInput>();
        Player.createMainPlayer(new ComUserData { Name = "Rowan", uid = 7 });
        Entity.mainPlayer!.currentState = Entity.State.Alive;
        InputManager.ActionEvent.Add(Hear);
        new SceneObject("Game").Add<FirstInFrame>();
        Frames(2);
    }

    /// <summary>Updates the input at the start of each frame, as the game does.</summary>
    [RunOrder(-200)]
    sealed class FirstInFrame : Component
    {
        protected override void OnUpdate() => InputManager.Update();
        protected override void OnLateUpdate() => InputManager.LateUpdate();
    }

    public void Dispose()
    {
        InputManager.ActionEvent.Remove(Hear);
        KeyBindings.IsListening = false;
    }

    void Hear((InputAction, bool) action) => actions.Add(action);

    void Frames(int count)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    /// <summary>Presses and releases a control within one frame.</summary>
    void Tap(string control)
    {
        FakeDevices.Press(control);
        FakeDevices.Release(control);
        Frames(1);
    }

    void Ask()
    {
        var template = Library.Load<Template>("UI/UICONFIRM")!;
        host.Post(() => template.Instantiate());
        Frames(25);
    }

    [Theory]
    [InlineData("1", InputAction.Spell_1)]
    [InlineData("numpad1", InputAction.Spell_1)]
    [InlineData("space", InputAction.Jump)]
    [InlineData("<Gamepad>/buttonSouth", InputAction.Jump)]
    [InlineData("escape", InputAction.Cancel)]
    public void A_press_shorter_than_a_frame_counts_once(string control, InputAction expected)
    {
        Tap(control);
        Frames(3);
        Assert.Equal([(expected, false)], actions);
    }

    [Fact]
    public void Actions_do_nothing_while_something_else_has_the_input()
    {
        void IsHeldBack(string why, Action begin, Action end)
        {
            begin();
            Assert.False(InputManager.InputEnabled, why);
            Tap("1");
            Assert.True(actions.Count == 0, why);
            end();
            Frames(1);
            Assert.True(InputManager.InputEnabled, why);
        }

        var field = TextField();
        Frames(1);
        IsHeldBack("a cutscene", InputManager.DisableInput, InputManager.EnableInput);
        IsHeldBack("a key is being chosen", () => KeyBindings.IsListening = true, () => KeyBindings.IsListening = false);
        IsHeldBack("typing", field.Activate, field.Deactivate);
        IsHeldBack("a window", input.EnableUIMap, input.EnablePlayerMap);
        IsHeldBack("death", () => Entity.mainPlayer!.currentState = Entity.State.Dead,
            () => Entity.mainPlayer!.currentState = Entity.State.Alive);
        Entity.clearEntities();
        Assert.False(InputManager.InputEnabled);
    }

    [Fact]
    public void A_held_skill_ends_with_its_key_whatever_has_the_input()
    {
        Tap("3");
        Assert.False(InputManager.GetKeyDownMap(2));
        FakeDevices.Press("3");
        Frames(3);
        Assert.Equal((true, true), (InputManager.GetKeyDownMap(2), InputManager.IsSlotKeyHeld(2)));
        input.EnableUIMap();
        FakeDevices.Release("3");
        Frames(1);
        Assert.Equal((false, false), (InputManager.GetKeyDownMap(2), InputManager.IsSlotKeyHeld(2)));
    }

    [Theory]
    [InlineData("space")]
    [InlineData("<Gamepad>/buttonSouth")]
    public void The_press_that_answers_a_question_does_not_make_the_player_jump(string jump)
    {
        Ask();
        FakeDevices.Press(jump);
        Frames(1);
        UIConfirmation.instance?.ClickYes();
        Frames(5);
        Assert.Null(UIConfirmation.instance);
        Assert.False(InputManager.GetActionKey(InputAction.Jump));
        FakeDevices.Release(jump);
        Frames(2);
        Assert.Empty(actions);
        FakeDevices.Press(jump);
        Frames(1);
        Assert.Equal([(InputAction.Jump, false)], actions);
        Assert.True(InputManager.GetActionKey(InputAction.Jump));
        FakeDevices.Release(jump);
        Frames(1);
    }

    [Fact]
    public void A_question_is_not_answered_by_typing_into_a_field()
    {
        var field = TextField();
        field.Activate();
        Ask();
        Tap("e");
        Tap("enter");
        Assert.True(UIConfirmation.instance.IsAlive());
        Tap("leftArrow");
        Tap("e");
        Assert.Null(UIConfirmation.instance);
    }

    static TextInput TextField()
    {
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        return Library.Load<Template>("UI/Kit/TextField")!.Instantiate(canvas.Transform).GetBelow<TextInput>()!;
    }

    /// <summary>Records the pointer events that it gets.</summary>
    sealed class Heard : Component, IPointerDown, IPointerUp, IPointerClick
    {
        public string Text = "";
        public void OnPointerDown(PointerEvent e) => Text += "down ";
        public void OnPointerUp(PointerEvent e) => Text += "up ";
        public void OnPointerClick(PointerEvent e) => Text += "click ";
    }

    Heard Shortcut(string action, bool holds)
    {
        var target = new SceneObject("Target").Add<Heard>();
        var shortcut = new SceneObject("Shortcut").Add<InputActionButton>();
        (shortcut.actionReference, shortcut.targetButton, shortcut.holdMode) = (action, target.Object, holds);
        Frames(1);
        return target;
    }

    [Fact]
    public void Unplugging_the_controller_releases_all_its_buttons()
    {
        var held = Shortcut("Player/Jump", true);
        FakeDevices.Press("<Gamepad>/buttonSouth");
        FakeDevices.Stick(true, new(1, 0));
        Frames(3);
        Assert.Equal(("down ", true, Vector2.UnitX), (held.Text, LastUsedInputDevice.IsGamepad, InputManager.MoveVector));
        FakeDevices.Unplug();
        Frames(1);
        Assert.Equal(("down up ", true, Vector2.Zero), (held.Text, LastUsedInputDevice.IsKeyboardMouse, InputManager.MoveVector));
        Assert.False(input.JumpHeld);
    }

    [Theory, InlineData("stick"), InlineData("leftTrigger")]
    public void A_controller_that_is_moved_slowly_is_used_too_but_not_one_that_only_trembles(string control)
    {
        void MoveTo(float place)
        {
            if (control == "stick") FakeDevices.Stick(true, new(place, 0));
            else FakeDevices.Pull(control, place);
            Frames(1);
        }
        FakeDevices.Plug();
        for (int i = 0; i < 20; i++) MoveTo(i % 2 * 0.04f);
        Assert.False(LastUsedInputDevice.IsGamepad);
        for (int i = 1; i <= 20; i++) MoveTo(i * 0.01f);
        Assert.True(LastUsedInputDevice.IsGamepad);
        // Nor one that rests in another place.
        MoveTo(0.5f);
        Tap("e");
        for (int i = 0; i < 20; i++) MoveTo(0.5f + i % 2 * 0.04f);
        Assert.False(LastUsedInputDevice.IsGamepad);
        FakeDevices.Unplug();
        Frames(1);
    }

    [Fact]
    public void Shortcuts_behind_a_question_wait_until_it_is_answered()
    {
        var (clicked, held) = (Shortcut("Player/Interact", false), Shortcut("Player/QuestTracker", true));
        Tap("e");
        Tap("q");
        Assert.Equal(("down up click ", "down up "), (clicked.Text, held.Text));
        Ask();
        Tap("<Gamepad>/buttonNorth");
        Tap("<Gamepad>/dpad/down");
        Assert.Equal(("down up click ", "down up "), (clicked.Text, held.Text));
    }

    [Theory]
    [InlineData("1", false, "")]                     // not inside a disabled group
    [InlineData("1", true, "1")]
    public void Template_events_are_not_run_in_a_disabled_group(string key, bool isOn, string expected)
    {
        string heard = "";
        var group = new SceneObject("Group").Add<UiRect>().Object.Add<CanvasGroup>();
        var it = new SceneObject("Event", group.Transform) { IsActive = false };
        var invoker = it.Add<InputEventInvoker>();
        invoker.inputAction = "Player/Skill1";
        invoker.onInputTriggered.Add(() => heard += key);
        (group.Interactable, it.IsActive) = (isOn, true);
        Tap(key);
        Assert.Equal(expected, heard);
    }

    [Theory]
    [InlineData(InputTriggerPhase.Started, 0.4f)]
    [InlineData(InputTriggerPhase.Performed, 0.9f)]
    public void Template_events_run_when_an_action_begins_or_when_it_is_pressed(InputTriggerPhase phase, float expected)
    {
        float pushed = 0, heard = 0;
        var it = new SceneObject("Event") { IsActive = false };
        var invoker = it.Add<InputEventInvoker>();
        (invoker.inputAction, invoker.triggerPhase) = ("Player/Move", phase);
        invoker.onInputTriggered.Add(() => heard += pushed);
        it.IsActive = true;
        foreach (float next in (ReadOnlySpan<float>)[0.4f, 0.9f, 1, 0])
        {
            pushed = next;
            FakeDevices.Stick(true, new(0, next));
            Frames(1);
        }
        Assert.Equal(expected, heard);
    }

    [Theory]
    [InlineData("0 0", true)]
    [InlineData("500 0", false)]
    [InlineData("0 0, 500 0", false)]                // one finger on a window, the other on the world
    [InlineData("0 0, 10 0", true)]
    [InlineData("mouse 0 0", true)]
    [InlineData("mouse 500 0", false)]
    public void A_click_reaches_the_world_only_where_no_window_is(string presses, bool isBlocked)
    {
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        canvas.Mode = CanvasMode.Overlay;
        var window = new SceneObject("Window", canvas.Transform).Add<UiRect>();
        window.SizeDelta = new(100, 100);
        window.Object.Add<Image>();
        Frames(2);
        int finger = 0;
        foreach (string press in presses.Split(", "))
        {
            var numbers = press.Split(' ')[^2..].Select(float.Parse).ToList();
            var at = new Vector2(Screen.Width / 2 + numbers[0], Screen.Height / 2 + numbers[1]);
            if (!press.StartsWith("mouse")) FakeDevices.Touch(finger++, at, true);
            else
            {
                FakeDevices.Move(at);
                FakeDevices.Press("<Mouse>/leftButton");
            }
        }
        Frames(1);
        Assert.Equal(isBlocked, InputManager.WorldClickBlockedByUI());
        Assert.True(InputManager.MouseLeftPressedThisFrame);
        Frames(1);
        Assert.False(InputManager.WorldClickBlockedByUI());
    }

    [Fact]
    public void A_held_direction_steps_through_a_list()
    {
        input.EnableUIMap();
        Frames(2);
        var steps = new List<int>();
        FakeDevices.Press("<Gamepad>/dpad/down");
        for (int i = 0; i < 36; i++)
        {
            input.RefreshUIGrace();
            Frames(1);
            if (input.UIListDownRepeatThisFrame()) steps.Add(i);
        }
        Assert.Equal([0, 20, 26, 32], steps);    // 0.4 s, then every 0.12 s, at 50 frames a second
    }

    [Theory]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void Moving_the_mouse_gives_the_input_back_to_the_player(int pixels, bool staysWithWindows)
    {
        FakeDevices.Move(new(100, 100));
        Frames(1);
        input.EnableUIMap();
        FakeDevices.Move(new(100 + pixels, 100));
        Frames(1);
        Assert.Equal((staysWithWindows, !staysWithWindows), (input.IsUIMapActive, input.IsPlayerMapActive));
        Frames(30);                                  // no window has opened
        Assert.True(input.IsPlayerMapActive);
    }

    [Theory]
    [InlineData(GamepadFamily.Xbox, GamepadConsole.Auto, "UI/Pad/a")]
    [InlineData(GamepadFamily.PlayStation, GamepadConsole.Auto, "UI/Pad/cross")]
    [InlineData(GamepadFamily.Switch, GamepadConsole.Auto, "UI/Pad/b")]
    [InlineData(GamepadFamily.Other, GamepadConsole.Auto, "UI/Pad/south")]
    [InlineData(GamepadFamily.Xbox, GamepadConsole.PlayStation, "UI/Pad/cross")]
    public void Button_icons_follow_the_device_that_the_player_uses(GamepadFamily family, GamepadConsole chosen, string expected)
    {
        var it = Library.Load<Template>("UI/Kit/InputSign")!.Instantiate();
        var icon = it.Get<InputActionIcon>()!;
        icon.actionReference = "Player/Jump";
        icon.Refresh();
        Assert.Equal((false, true, "Space"), (icon.iconImage!.Enabled, icon.keyboardBackground!.Enabled, icon.keyboardText!.Text));

        SettingsManager.ControllerType.Set((int)chosen, false, false, true);
        FakeDevices.Plug(family);
        Tap("<Gamepad>/select");
        Assert.Equal((true, false), (icon.iconImage.Enabled, icon.keyboardText.Enabled));
        Assert.Same(Library.Load<Sprite>(expected), icon.iconImage.Sprite);

        KeyBindings.TryRebindPad(KeyBindings.FindById("jump"), "rightTrigger", out _);
        Assert.Same(icon.iconResolver!.GetSprite("rightTrigger"), icon.iconImage.Sprite);
        KeyBindings.TryRebind(KeyBindings.FindById("jump"), Key.T, out _);
        Tap("t");
        Assert.Equal((false, "T"), (icon.iconImage.Enabled, icon.keyboardText.Text));
    }

    [Fact]
    public void What_opens_when_a_finger_is_lifted_opens_where_it_was()
    {
        FakeDevices.Touch(0, new(10, 10), true);           // the thumb on the stick
        FakeDevices.Touch(1, new(300, 200), true);
        Frames(2);
        FakeDevices.Touch(1, new(300, 200), false);
        Frames(1);
        Assert.Equal(new(300, 200), InputManager.PointerPosition);
        Frames(1);
        Assert.Equal(new(10, 10), InputManager.PointerPosition);
    }

    [Fact]
    public void Reading_the_input_allocates_nothing()
    {
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        new SceneObject("Window", canvas.Transform).Add<UiRect>().Object.Add<Image>();
        FakeDevices.Touch(0, new(10, 10), true);
        void Run()
        {
            for (int i = 0; i < 100; i++)
            {
                host.RunFrame(0.02f);
                InputManager.IsPointerOverUI(Screen.Width / 2, Screen.Height / 2);
                InputManager.WorldClickBlockedByUI();
                InputManager.TryGetActiveTouchPosition(out _);
            }
        }
        Run();
        long before = GC.GetAllocatedBytesForCurrentThread();
        Run();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
