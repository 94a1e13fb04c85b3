using Everglow.Engine.Input;

namespace Everglow.Input;

/// <summary>One thing the player can do, with the key and the button that do it.</summary>
public sealed class KeyBindingEntry
{
    readonly string fixedDisplayName;
    readonly Func<string?>? displayNameProvider;

    internal KeyBindingEntry(string id, string label, Key defaultKey, int legacyAction, string? action, string? gamepadAction, bool gamepadRebindable, Func<string?>? displayNameProvider)
    {
        (Id, fixedDisplayName, DefaultKey, LegacyAction, this.displayNameProvider, GamepadRebindable) = (id, label, defaultKey, legacyAction, displayNameProvider, gamepadRebindable);
        (ActionMap, ActionName) = (action == null ? null : GameInput.PlayerMapName, action);
        (GamepadActionMap, GamepadActionName) = (gamepadAction == null ? ActionMap : GameInput.PlayerMapName, gamepadAction ?? action);
        Saved = new(KeyBindings.PrefPrefix + id, (int)defaultKey, _ => KeyBindings.Apply(this));
        if (gamepadRebindable) SavedPad = new(KeyBindings.PadPrefPrefix + id, -1, _ => KeyBindings.Apply(this));
    }

    public string Id { get; }
    public Key DefaultKey { get; }
    /// <summary>The number of the game's own action, or -1.</summary>
    public int LegacyAction { get; }
    public string? ActionMap { get; }
    public string? ActionName { get; }
    public string? GamepadActionMap { get; }
    public string? GamepadActionName { get; }
    public bool GamepadRebindable { get; }
    public bool StaffOnly { get; init; }
    /// <summary>Whether its button counts only while the skills are open for choosing.</summary>
    public bool IsSkill => Id.StartsWith("skill", StringComparison.Ordinal);
    public Setting<int> Saved { get; }
    /// <summary>An index into <see cref="KeyBindings.PadControls"/>; anything else is the button of the action itself.</summary>
    public Setting<int>? SavedPad { get; }

    public string DisplayName => displayNameProvider?.Invoke() is { Length: > 0 } name ? name : fixedDisplayName;
    /// <summary>The chosen key; a stored number that is no key counts as no choice.</summary>
    public Key CurrentKey => Saved.value is >= (int)Key.None and <= (int)Key.MediaForward ? (Key)Saved.value : DefaultKey;
    public bool IsDefault => CurrentKey == DefaultKey;
}
