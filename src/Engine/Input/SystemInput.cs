using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using SDL;
using static SDL.SDL3;

namespace Everglow.Engine.Input;

/// <summary>Passes the system's events on to the devices and the window.</summary>
static unsafe class SystemInput
{
    const float Rest = 0.125f, Full = 0.925f;     // sticks never return exactly to the centre, nor reach the edge

    static readonly Dictionary<SDL_JoystickID, OpenPad> Pads = [];
    static readonly Dictionary<SDL_Scancode, Key> Keys = MakeKeys();
    static readonly Dictionary<SDL_GamepadButton, string> Buttons = new()
    {
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH] = "buttonSouth", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_EAST] = "buttonEast",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_WEST] = "buttonWest", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_NORTH] = "buttonNorth",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_BACK] = "select", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_START] = "start",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_STICK] = "leftStickPress",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_STICK] = "rightStickPress",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_SHOULDER] = "leftShoulder",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_SHOULDER] = "rightShoulder", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_UP] = "dpad/up",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_DOWN] = "dpad/down", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_LEFT] = "dpad/left",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_RIGHT] = "dpad/right",
    };

    sealed class OpenPad(Gamepad pad, SDL_Gamepad* handle)
    {
        public readonly Gamepad Pad = pad;
        public readonly SDL_Gamepad* Handle = handle;
        public Vector2 Left, Right;
    }

    public static void Join(Host host)
    {
        if (host.Options.Mode != HostMode.Window) return;
        foreach (var open in Pads.Values) Devices.Plug(open.Pad);
    }

    /// <summary>Reads all events of the window since the last frame.</summary>
    public static void Pump()
    {
        if (Host.Current.Options.Mode != HostMode.Window || GlContext.Current is not { } context) return;
        // Looking for controllers takes a while; the first frame does not wait for it.
        if (Host.Current.Clock.Frame == 3 && !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD))
            Log.Warning($"controllers cannot be used: {SDL_GetError()}");
        SDL_Event e;
        while (SDL_PollEvent(&e)) Handle(e, context);
    }

    static void Handle(in SDL_Event e, GlContext context)
    {
        var host = Host.Current;
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT: host.Quit(); break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                Window.Resize(context.Size);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED: host.FocusChanged.Raise(true); break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST: host.FocusChanged.Raise(false); break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED: host.PauseChanged.Raise(true); break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED: host.PauseChanged.Raise(false); break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
            case SDL_EventType.SDL_EVENT_KEY_UP:
                if (!Keys.TryGetValue(e.key.scancode, out var number)) break;
                string key = Keyboard.NameOf(number);
                if (!e.key.repeat) Devices.Set(Devices.Keyboard, key, e.key.down ? 1 : 0);
                if (!e.key.down) break;
                uint sign = (uint)SDL_GetKeyFromScancode(e.key.scancode, e.key.mod, false);
                Devices.Type(new(KeyEventKind.Down, key, Translate(e.key.mod), e.key.repeat,
                    (uint)e.key.key is >= 'a' and <= 'z' and var letter ? (char)letter : '\0', sign <= char.MaxValue ? (char)sign : '\0'));
                break;
            case SDL_EventType.SDL_EVENT_KEYMAP_CHANGED: Binding.Rebound.Raise(); break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT: Devices.Type(new(KeyEventKind.Text, e.text.GetText() ?? "")); break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING: Devices.Type(new(KeyEventKind.Composition, e.edit.GetText() ?? "")); break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION: Devices.MoveMouse(ToPixels(context, e.motion.x, e.motion.y)); break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN:
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                Devices.MoveMouse(ToPixels(context, e.button.x, e.button.y));
                string? button = e.button.Button switch
                {
                    SDLButton.SDL_BUTTON_LEFT => "leftButton",
                    SDLButton.SDL_BUTTON_RIGHT => "rightButton",
                    SDLButton.SDL_BUTTON_MIDDLE => "middleButton",
                    _ => null,
                };
                if (button != null) Devices.Set(Devices.Mouse, button, e.button.down ? 1 : 0);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL: Devices.Scroll(new(e.wheel.x, e.wheel.y)); break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                Devices.SetFinger((long)e.tfinger.fingerID, new Vector2(e.tfinger.x, 1 - e.tfinger.y) * Screen.Size,
                    e.Type != SDL_EventType.SDL_EVENT_FINGER_UP);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED: Open(e.gdevice.which); break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED: Close(e.gdevice.which); break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN:
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_UP:
                if (Pads.TryGetValue(e.gbutton.which, out var pressed) && Buttons.TryGetValue(e.gbutton.Button, out string? name))
                    Devices.Set(pressed.Pad, name, e.gbutton.down ? 1 : 0);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION:
                if (Pads.TryGetValue(e.gaxis.which, out var moved)) Move(moved, e.gaxis.Axis, e.gaxis.value / 32767f);
                break;
        }
    }

    public static char SignOn(Key key)
    {
        if (Host.Current.Options.Mode != HostMode.Window || GlContext.Current == null) return '\0';
        foreach (var (code, known) in Keys)
            if (known == key)
            {
                uint sign = (uint)SDL_GetKeyFromScancode(code, SDL_Keymod.SDL_KMOD_NONE, true);
                return sign <= char.MaxValue && !char.IsControl((char)sign) ? (char)sign : '\0';
            }
        return '\0';
    }

    static Vector2 ToPixels(GlContext context, float x, float y)
    {
        float density = SDL_GetWindowPixelDensity(context.Handle);
        return new(x * density, Screen.Height - y * density);
    }

    static void Move(OpenPad open, SDL_GamepadAxis axis, float value)
    {
        switch (axis)
        {
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX: open.Left.X = value; break;
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY: open.Left.Y = -value; break;
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTX: open.Right.X = value; break;
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTY: open.Right.Y = -value; break;
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER: Devices.Set(open.Pad, "leftTrigger", value); return;
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHT_TRIGGER: Devices.Set(open.Pad, "rightTrigger", value); return;
            default: return;
        }
        bool left = axis is SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX or SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY;
        Devices.SetStick(open.Pad, left, Steady(left ? open.Left : open.Right));
    }

    static Vector2 Steady(Vector2 stick)
    {
        float length = stick.Length();
        return length <= Rest ? Vector2.Zero : stick / length * Math.Min(1, (length - Rest) / (Full - Rest));
    }

    static void Open(SDL_JoystickID id)
    {
        var handle = SDL_OpenGamepad(id);
        if (handle == null) return;
        var family = SDL_GetGamepadType(handle) switch
        {
            SDL_GamepadType.SDL_GAMEPAD_TYPE_PS3 or SDL_GamepadType.SDL_GAMEPAD_TYPE_PS4 or SDL_GamepadType.SDL_GAMEPAD_TYPE_PS5 =>
                GamepadFamily.PlayStation,
            SDL_GamepadType.SDL_GAMEPAD_TYPE_NINTENDO_SWITCH_PRO or SDL_GamepadType.SDL_GAMEPAD_TYPE_NINTENDO_SWITCH_JOYCON_PAIR =>
                GamepadFamily.Switch,
            SDL_GamepadType.SDL_GAMEPAD_TYPE_XBOX360 or SDL_GamepadType.SDL_GAMEPAD_TYPE_XBOXONE => GamepadFamily.Xbox,
            _ => GamepadFamily.Other,
        };
        var pad = new Gamepad(SDL_GetGamepadName(handle) ?? "Controller", family);
        Pads[id] = new(pad, handle);
        Devices.Plug(pad);
    }

    static void Close(SDL_JoystickID id)
    {
        if (!Pads.Remove(id, out var gone)) return;
        Devices.Unplug(gone.Pad);
        SDL_CloseGamepad(gone.Handle);
    }

    static Modifiers Translate(SDL_Keymod mod) =>
        ((mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0 ? Modifiers.Shift : 0) | ((mod & SDL_Keymod.SDL_KMOD_CTRL) != 0 ? Modifiers.Ctrl : 0)
        | ((mod & SDL_Keymod.SDL_KMOD_ALT) != 0 ? Modifiers.Alt : 0) | ((mod & SDL_Keymod.SDL_KMOD_GUI) != 0 ? Modifiers.Meta : 0);

    static Dictionary<SDL_Scancode, Key> MakeKeys()
    {
        var keys = new Dictionary<SDL_Scancode, Key>();
        void Row(SDL_Scancode first, Key from, int count)
        {
            for (int i = 0; i < count; i++) keys[first + i] = from + i;
        }
        Row(SDL_Scancode.SDL_SCANCODE_A, Key.A, 26);
        Row(SDL_Scancode.SDL_SCANCODE_1, Key.Digit1, 10);
        Row(SDL_Scancode.SDL_SCANCODE_F1, Key.F1, 12);
        Row(SDL_Scancode.SDL_SCANCODE_F13, Key.F13, 12);
        Row(SDL_Scancode.SDL_SCANCODE_KP_1, Key.Numpad1, 9);
        foreach (var (code, key) in new (SDL_Scancode, Key)[]
        {
            (SDL_Scancode.SDL_SCANCODE_KP_0, Key.Numpad0), (SDL_Scancode.SDL_SCANCODE_KP_ENTER, Key.NumpadEnter),
            (SDL_Scancode.SDL_SCANCODE_KP_DIVIDE, Key.NumpadDivide), (SDL_Scancode.SDL_SCANCODE_KP_MULTIPLY, Key.NumpadMultiply),
            (SDL_Scancode.SDL_SCANCODE_KP_PLUS, Key.NumpadPlus), (SDL_Scancode.SDL_SCANCODE_KP_MINUS, Key.NumpadMinus),
            (SDL_Scancode.SDL_SCANCODE_KP_PERIOD, Key.NumpadPeriod), (SDL_Scancode.SDL_SCANCODE_KP_EQUALS, Key.NumpadEquals),
            (SDL_Scancode.SDL_SCANCODE_SPACE, Key.Space), (SDL_Scancode.SDL_SCANCODE_RETURN, Key.Enter),
            (SDL_Scancode.SDL_SCANCODE_TAB, Key.Tab), (SDL_Scancode.SDL_SCANCODE_GRAVE, Key.Backquote),
            (SDL_Scancode.SDL_SCANCODE_APOSTROPHE, Key.Quote), (SDL_Scancode.SDL_SCANCODE_SEMICOLON, Key.Semicolon),
            (SDL_Scancode.SDL_SCANCODE_COMMA, Key.Comma), (SDL_Scancode.SDL_SCANCODE_PERIOD, Key.Period),
            (SDL_Scancode.SDL_SCANCODE_SLASH, Key.Slash), (SDL_Scancode.SDL_SCANCODE_BACKSLASH, Key.Backslash),
            (SDL_Scancode.SDL_SCANCODE_NONUSBACKSLASH, Key.OEM1), (SDL_Scancode.SDL_SCANCODE_LEFTBRACKET, Key.LeftBracket),
            (SDL_Scancode.SDL_SCANCODE_RIGHTBRACKET, Key.RightBracket), (SDL_Scancode.SDL_SCANCODE_MINUS, Key.Minus),
            (SDL_Scancode.SDL_SCANCODE_EQUALS, Key.Equals), (SDL_Scancode.SDL_SCANCODE_LSHIFT, Key.LeftShift),
            (SDL_Scancode.SDL_SCANCODE_RSHIFT, Key.RightShift), (SDL_Scancode.SDL_SCANCODE_LALT, Key.LeftAlt),
            (SDL_Scancode.SDL_SCANCODE_RALT, Key.RightAlt), (SDL_Scancode.SDL_SCANCODE_LCTRL, Key.LeftCtrl),
            (SDL_Scancode.SDL_SCANCODE_RCTRL, Key.RightCtrl), (SDL_Scancode.SDL_SCANCODE_LGUI, Key.LeftMeta),
            (SDL_Scancode.SDL_SCANCODE_RGUI, Key.RightMeta), (SDL_Scancode.SDL_SCANCODE_APPLICATION, Key.ContextMenu),
            (SDL_Scancode.SDL_SCANCODE_ESCAPE, Key.Escape), (SDL_Scancode.SDL_SCANCODE_LEFT, Key.LeftArrow),
            (SDL_Scancode.SDL_SCANCODE_RIGHT, Key.RightArrow), (SDL_Scancode.SDL_SCANCODE_UP, Key.UpArrow),
            (SDL_Scancode.SDL_SCANCODE_DOWN, Key.DownArrow), (SDL_Scancode.SDL_SCANCODE_BACKSPACE, Key.Backspace),
            (SDL_Scancode.SDL_SCANCODE_PAGEDOWN, Key.PageDown), (SDL_Scancode.SDL_SCANCODE_PAGEUP, Key.PageUp),
            (SDL_Scancode.SDL_SCANCODE_HOME, Key.Home), (SDL_Scancode.SDL_SCANCODE_END, Key.End),
            (SDL_Scancode.SDL_SCANCODE_INSERT, Key.Insert), (SDL_Scancode.SDL_SCANCODE_DELETE, Key.Delete),
            (SDL_Scancode.SDL_SCANCODE_CAPSLOCK, Key.CapsLock), (SDL_Scancode.SDL_SCANCODE_NUMLOCKCLEAR, Key.NumLock),
            (SDL_Scancode.SDL_SCANCODE_PRINTSCREEN, Key.PrintScreen), (SDL_Scancode.SDL_SCANCODE_SCROLLLOCK, Key.ScrollLock),
            (SDL_Scancode.SDL_SCANCODE_PAUSE, Key.Pause), (SDL_Scancode.SDL_SCANCODE_MEDIA_PLAY_PAUSE, Key.MediaPlayPause),
            (SDL_Scancode.SDL_SCANCODE_MEDIA_REWIND, Key.MediaRewind), (SDL_Scancode.SDL_SCANCODE_MEDIA_FAST_FORWARD, Key.MediaForward),
        }) keys[code] = key;
        return keys;
    }
}
