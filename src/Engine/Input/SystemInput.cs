using System.Numerics;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using SDL;
using static SDL.SDL3;

namespace Everglow.Engine.Input;

/// <summary>Hands the system's events to the devices and the window.</summary>
static unsafe class SystemInput
{
    static readonly Dictionary<SDL_JoystickID, (Gamepad Pad, nint Handle)> Pads = [];
    static readonly Dictionary<SDL_Scancode, string> Keys = MakeKeys();
    static readonly Dictionary<SDL_GamepadButton, string> Buttons = new()
    {
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH] = "buttonSouth", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_EAST] = "buttonEast",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_WEST] = "buttonWest", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_NORTH] = "buttonNorth",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_BACK] = "select", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_START] = "start",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_STICK] = "leftStickPress", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_STICK] = "rightStickPress",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_SHOULDER] = "leftShoulder", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_SHOULDER] = "rightShoulder",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_UP] = "dpad/up", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_DOWN] = "dpad/down",
        [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_LEFT] = "dpad/left", [SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_RIGHT] = "dpad/right",
    };

    /// <summary>Reads everything that has happened to the window since the last frame.</summary>
    public static void Pump()
    {
        if (Host.Current.Options.Mode != HostMode.Window || GlContext.Current is not { } context) return;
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
                if (!Keys.TryGetValue(e.key.scancode, out string? key)) break;
                if (!e.key.repeat) Devices.Set(Devices.Keyboard, key, e.key.down ? 1 : 0);
                if (e.key.down) Devices.Type(new(KeyEventKind.Down, key, Translate(e.key.mod), e.key.repeat, (uint)e.key.key is >= 'a' and <= 'z' and var letter ? (char)letter : '\0'));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT: Devices.Type(new(KeyEventKind.Text, e.text.GetText() ?? "")); break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING: Devices.Type(new(KeyEventKind.Composition, e.edit.GetText() ?? "")); break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION: Devices.MoveMouse(ToPixels(context, e.motion.x, e.motion.y)); break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN:
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                Devices.MoveMouse(ToPixels(context, e.button.x, e.button.y));
                string? button = e.button.Button switch { SDLButton.SDL_BUTTON_LEFT => "leftButton", SDLButton.SDL_BUTTON_RIGHT => "rightButton", SDLButton.SDL_BUTTON_MIDDLE => "middleButton", _ => null };
                if (button != null) Devices.Set(Devices.Mouse, button, e.button.down ? 1 : 0);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL: Devices.Scroll(new(e.wheel.x, e.wheel.y)); break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                Devices.SetFinger((long)e.tfinger.fingerID, new Vector2(e.tfinger.x, 1 - e.tfinger.y) * Screen.Size, e.Type != SDL_EventType.SDL_EVENT_FINGER_UP);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED: Open(e.gdevice.which); break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED: Close(e.gdevice.which); break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN:
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_UP:
                if (Pads.TryGetValue(e.gbutton.which, out var pressed) && Buttons.TryGetValue(e.gbutton.Button, out string? name))
                    Devices.Set(pressed.Pad, name, e.gbutton.down ? 1 : 0);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION:
                if (Pads.TryGetValue(e.gaxis.which, out var moved)) Move(moved.Pad, e.gaxis.Axis, e.gaxis.value / 32767f);
                break;
        }
    }

    static Vector2 ToPixels(GlContext context, float x, float y)
    {
        float density = SDL_GetWindowPixelDensity(context.Handle);
        return new(x * density, Screen.Height - y * density);
    }

    static void Move(Gamepad pad, SDL_GamepadAxis axis, float value)
    {
        switch (axis)
        {
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX: Devices.SetStick(pad, true, pad.LeftStick with { X = value }); break;
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY: Devices.SetStick(pad, true, pad.LeftStick with { Y = -value }); break;
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTX: Devices.SetStick(pad, false, pad.RightStick with { X = value }); break;
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTY: Devices.SetStick(pad, false, pad.RightStick with { Y = -value }); break;
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER: Devices.Set(pad, "leftTrigger", value); break;
            case SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHT_TRIGGER: Devices.Set(pad, "rightTrigger", value); break;
        }
    }

    static void Open(SDL_JoystickID id)
    {
        var handle = SDL_OpenGamepad(id);
        if (handle == null) return;
        var family = SDL_GetGamepadType(handle) switch
        {
            SDL_GamepadType.SDL_GAMEPAD_TYPE_PS3 or SDL_GamepadType.SDL_GAMEPAD_TYPE_PS4 or SDL_GamepadType.SDL_GAMEPAD_TYPE_PS5 => GamepadFamily.PlayStation,
            SDL_GamepadType.SDL_GAMEPAD_TYPE_NINTENDO_SWITCH_PRO or SDL_GamepadType.SDL_GAMEPAD_TYPE_NINTENDO_SWITCH_JOYCON_PAIR => GamepadFamily.Switch,
            _ => GamepadFamily.Xbox,
        };
        var pad = new Gamepad(SDL_GetGamepadName(handle) ?? "Controller", family);
        Pads[id] = (pad, (nint)handle);
        Devices.Plug(pad);
    }

    static void Close(SDL_JoystickID id)
    {
        if (!Pads.Remove(id, out var gone)) return;
        Devices.Unplug(gone.Pad);
        SDL_CloseGamepad((SDL_Gamepad*)gone.Handle);
    }

    static Modifiers Translate(SDL_Keymod mod) =>
        ((mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0 ? Modifiers.Shift : 0) | ((mod & SDL_Keymod.SDL_KMOD_CTRL) != 0 ? Modifiers.Ctrl : 0)
        | ((mod & SDL_Keymod.SDL_KMOD_ALT) != 0 ? Modifiers.Alt : 0) | ((mod & SDL_Keymod.SDL_KMOD_GUI) != 0 ? Modifiers.Meta : 0);

    static Dictionary<SDL_Scancode, string> MakeKeys()
    {
        var keys = new Dictionary<SDL_Scancode, string>();
        for (int i = 0; i < 26; i++) keys[SDL_Scancode.SDL_SCANCODE_A + i] = ((char)('a' + i)).ToString();
        for (int i = 1; i <= 9; i++) keys[SDL_Scancode.SDL_SCANCODE_1 + (i - 1)] = i.ToString();
        keys[SDL_Scancode.SDL_SCANCODE_0] = "0";
        for (int i = 1; i <= 12; i++) keys[SDL_Scancode.SDL_SCANCODE_F1 + (i - 1)] = "f" + i;
        for (int i = 1; i <= 9; i++) keys[SDL_Scancode.SDL_SCANCODE_KP_1 + (i - 1)] = "numpad" + i;
        foreach (var (code, name) in new (SDL_Scancode, string)[]
        {
            (SDL_Scancode.SDL_SCANCODE_KP_0, "numpad0"), (SDL_Scancode.SDL_SCANCODE_KP_ENTER, "numpadEnter"), (SDL_Scancode.SDL_SCANCODE_KP_DIVIDE, "numpadDivide"),
            (SDL_Scancode.SDL_SCANCODE_KP_MULTIPLY, "numpadMultiply"), (SDL_Scancode.SDL_SCANCODE_KP_PLUS, "numpadPlus"), (SDL_Scancode.SDL_SCANCODE_KP_MINUS, "numpadMinus"),
            (SDL_Scancode.SDL_SCANCODE_KP_PERIOD, "numpadPeriod"), (SDL_Scancode.SDL_SCANCODE_KP_EQUALS, "numpadEquals"),
            (SDL_Scancode.SDL_SCANCODE_SPACE, "space"), (SDL_Scancode.SDL_SCANCODE_RETURN, "enter"), (SDL_Scancode.SDL_SCANCODE_TAB, "tab"),
            (SDL_Scancode.SDL_SCANCODE_GRAVE, "backquote"), (SDL_Scancode.SDL_SCANCODE_APOSTROPHE, "quote"), (SDL_Scancode.SDL_SCANCODE_SEMICOLON, "semicolon"),
            (SDL_Scancode.SDL_SCANCODE_COMMA, "comma"), (SDL_Scancode.SDL_SCANCODE_PERIOD, "period"), (SDL_Scancode.SDL_SCANCODE_SLASH, "slash"),
            (SDL_Scancode.SDL_SCANCODE_BACKSLASH, "backslash"), (SDL_Scancode.SDL_SCANCODE_LEFTBRACKET, "leftBracket"), (SDL_Scancode.SDL_SCANCODE_RIGHTBRACKET, "rightBracket"),
            (SDL_Scancode.SDL_SCANCODE_MINUS, "minus"), (SDL_Scancode.SDL_SCANCODE_EQUALS, "equals"),
            (SDL_Scancode.SDL_SCANCODE_LSHIFT, "leftShift"), (SDL_Scancode.SDL_SCANCODE_RSHIFT, "rightShift"), (SDL_Scancode.SDL_SCANCODE_LALT, "leftAlt"), (SDL_Scancode.SDL_SCANCODE_RALT, "rightAlt"),
            (SDL_Scancode.SDL_SCANCODE_LCTRL, "leftCtrl"), (SDL_Scancode.SDL_SCANCODE_RCTRL, "rightCtrl"), (SDL_Scancode.SDL_SCANCODE_LGUI, "leftMeta"), (SDL_Scancode.SDL_SCANCODE_RGUI, "rightMeta"),
            (SDL_Scancode.SDL_SCANCODE_APPLICATION, "contextMenu"), (SDL_Scancode.SDL_SCANCODE_ESCAPE, "escape"),
            (SDL_Scancode.SDL_SCANCODE_LEFT, "leftArrow"), (SDL_Scancode.SDL_SCANCODE_RIGHT, "rightArrow"), (SDL_Scancode.SDL_SCANCODE_UP, "upArrow"), (SDL_Scancode.SDL_SCANCODE_DOWN, "downArrow"),
            (SDL_Scancode.SDL_SCANCODE_BACKSPACE, "backspace"), (SDL_Scancode.SDL_SCANCODE_PAGEDOWN, "pageDown"), (SDL_Scancode.SDL_SCANCODE_PAGEUP, "pageUp"),
            (SDL_Scancode.SDL_SCANCODE_HOME, "home"), (SDL_Scancode.SDL_SCANCODE_END, "end"), (SDL_Scancode.SDL_SCANCODE_INSERT, "insert"), (SDL_Scancode.SDL_SCANCODE_DELETE, "delete"),
            (SDL_Scancode.SDL_SCANCODE_CAPSLOCK, "capsLock"), (SDL_Scancode.SDL_SCANCODE_NUMLOCKCLEAR, "numLock"), (SDL_Scancode.SDL_SCANCODE_PRINTSCREEN, "printScreen"),
            (SDL_Scancode.SDL_SCANCODE_SCROLLLOCK, "scrollLock"), (SDL_Scancode.SDL_SCANCODE_PAUSE, "pause"),
        }) keys[code] = name;
        return keys;
    }
}
