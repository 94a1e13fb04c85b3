using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Settings;

namespace Everglow.Input;

/// <summary>Keeps showing the button or the key of an action, for the device that the player uses.</summary>
public abstract class InputActionSign : Component
{
    /// <summary>The action with its map: "UI/Submit".</summary>
    public string actionReference = "";
    /// <summary>For keys that no action has: an entry of the key bindings, such as "inventory".</summary>
    public string keyBinding = "";
    public GamepadIconResolver? iconResolver;
    public bool showForGamepad = true, showForKeyboard = true;

    protected override void OnEnabled()
    {
        Binding.Rebound.Add(Refresh);
        Hear(Devices.Changed, OnDeviceChange);
        Hear(LastUsedInputDevice.Changed, Refresh);
        Hear(GameInput.LedByKeysChanged, Refresh);
        Hear(SettingsManager.ControllerTypeUpdated, Refresh);
        Refresh();
    }

    protected override void OnDisabled()
    {
        Binding.Rebound.Remove(Refresh);
    }

    void OnDeviceChange((Device Device, bool Came) it)
    {
        if (it.Device is Gamepad) Refresh();
    }

    public void Refresh()
    {
        ShowGlyph(showForGamepad && Devices.Gamepad != null && LastUsedInputDevice.IsGamepad ? ResolveSprite() : null);
        // Some keys mean something else until the arrow keys lead through windows.
        bool isKey = showForKeyboard || GameInput.Instance is { IsLedByKeys: true }
            && actionReference.StartsWith("UI/", StringComparison.Ordinal);
        ShowKey(isKey && LastUsedInputDevice.IsKeyboardMouse ? ResolveKeyboardText() ?? "" : "");
    }

    protected abstract void ShowGlyph(Sprite? glyph);
    /// <summary>Shows the name of the key; nothing for an empty text.</summary>
    protected abstract void ShowKey(string text);

    public Sprite? ResolveSprite() => FindPath("<Gamepad>") is { } path ? iconResolver?.GetSprite(path[(path.IndexOf('/') + 1)..]) : null;

    public string? ResolveKeyboardText()
    {
        if (KeyBindings.FindById(keyBinding) is { } entry) return KeyBindings.DisplayName(entry.CurrentKey);
        if (FindPath("<Keyboard>", "<Mouse>") is not { } path) return null;
        var key = path.StartsWith("<Keyboard>", StringComparison.Ordinal) ? Keyboard.Find(path[(path.IndexOf('/') + 1)..]) : Key.None;
        return key == Key.None ? Controls.Name(path) : KeyBindings.DisplayName(key);
    }

    string? FindPath(params ReadOnlySpan<string> devices)
    {
        if (ActionSet.Find(actionReference) is not { } action) return null;
        foreach (var binding in action.Bindings)
        {
            if (binding.IsComposite || binding.IsPart) continue;
            foreach (string device in devices)
                if (binding.Effective.StartsWith(device, StringComparison.Ordinal)) return binding.Effective;
        }
        return null;
    }
}
