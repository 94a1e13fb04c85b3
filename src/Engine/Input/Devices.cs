using System.Collections.Concurrent;
using System.Numerics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Input;

/// <summary>The input devices that are connected.</summary>
public static class Devices
{
    const long HandFinger = -1;
    static readonly ConcurrentQueue<Action> Queue = new();
    static readonly List<Gamepad> Pads = [];
    static Vector2 hand;

    public static Keyboard Keyboard { get; private set; } = new();
    public static Mouse Mouse { get; private set; } = new();
    /// <summary>Null until the first touch.</summary>
    public static TouchScreen? Touch { get; private set; }
    /// <summary>The controller used last; null without one.</summary>
    public static Gamepad? Gamepad { get; private set; }

    /// <summary>Whether the left mouse button acts as a finger, to test touch input.</summary>
    public static bool MouseIsFinger { get; set; }
    /// <summary>Whether the player has a keyboard; while the mouse acts as a finger, the game behaves as on a phone.</summary>
    public static bool HasKeyboard => !MouseIsFinger;

    /// <summary>A device was connected (true) or disconnected.</summary>
    public static Signal<(Device Device, bool Came)> Changed { get; } = new();
    /// <summary>A device was used: a control moved noticeably.</summary>
    public static Signal<Device> Used { get; } = new();

    internal static void Join(Host host)
    {
        Queue.Clear();
        Pads.Clear();
        (Keyboard, Mouse, Touch, Gamepad) = (new(), new(), null, null);
        ActionMap.Join();
        SystemInput.Join(host);
        host.At(FrameStep.Input, Read);
        host.FocusChanged.Add(hasFocus =>
        {
            if (!hasFocus) ReleaseAll();
        });
    }

    /// <summary>Queues an event for the next frame, in order.</summary>
    internal static void Enqueue(Action happening) => Queue.Enqueue(happening);

    static void Read()
    {
        Keyboard.BeginFrame();
        Mouse.BeginFrame();
        Touch?.BeginFrame();
        foreach (var pad in Pads) pad.BeginFrame();
        SystemInput.Pump();
        for (int left = Queue.Count; left > 0 && Queue.TryDequeue(out var happening); left--) happening();
        ActionMap.UpdateAll();
    }

    static void ReleaseAll()
    {
        Keyboard.Release();
        Mouse.Release();
        Touch?.Release();
        foreach (var pad in Pads) pad.Release();
    }

    internal static void Set(Device device, string control, float value)
    {
        if (MouseIsFinger && device == Mouse)
        {
            if (control.Equals("leftButton", StringComparison.OrdinalIgnoreCase)) SetFinger(HandFinger, hand, value > 0);
            return;
        }
        if (device[control].Set(value)) Use(device);
    }

    internal static void Type(in KeyEvent typed)
    {
        Keyboard.Add(typed);
        Use(Keyboard);
    }

    internal static void MoveMouse(Vector2 to)
    {
        if (MouseIsFinger)
        {
            hand = to;
            if (Touch != null && Touch.Has(HandFinger)) SetFinger(HandFinger, to, true);
            return;
        }
        Mouse.Delta += to - Mouse.Position;
        if (to == Mouse.Position) return;
        Mouse.Position = to;
        Use(Mouse);
    }

    internal static void Scroll(Vector2 notches)
    {
        Mouse.Wheel += notches;
        Use(Mouse);
    }

    internal static void SetFinger(long finger, Vector2 at, bool isDown)
    {
        if (Touch == null)
        {
            Touch = new();
            Changed.Raise((Touch, true));
        }
        Touch.Set(finger, at, isDown);
        Use(Touch);
    }

    internal static void SetStick(Gamepad pad, bool left, Vector2 to)
    {
        if (pad.Push(left, to)) Use(pad);
    }

    internal static void Plug(Gamepad pad)
    {
        Pads.Add(pad);
        Gamepad ??= pad;
        Changed.Raise((pad, true));
    }

    /// <summary>Disconnects a controller and releases what was pressed on it.</summary>
    internal static void Unplug(Gamepad pad)
    {
        pad.Release();
        Pads.Remove(pad);
        if (Gamepad == pad) Gamepad = Pads.Count > 0 ? Pads[^1] : null;
        Changed.Raise((pad, false));
    }

    static void Use(Device device)
    {
        if (device is Gamepad pad) Gamepad = pad;
        Used.Raise(device);
    }
}
