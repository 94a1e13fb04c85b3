using Everglow.Engine.Input;

namespace Everglow.Input;

/// <summary>One action in the key bindings, with its key and its button.</summary>
public sealed class KeyBindingEntry
{
    readonly string fixedDisplayName;
    readonly Func<string?>? displayNameProvider;

    internal KeyBindingEntry(string id, string label, Key defaultKey, int legacyAction, string? action, string? gamepadAction,
        bool gamepadRebindable, Func<string?>? displayNameProvider)
    {
        Id = id;
        fixedDisplayName = label;
        DefaultKey = defaultKey;
        LegacyAction = legacyAction;
        this.displayNameProvider = displayNameProvider;
        GamepadRebindable = gamepadRebindable;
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
    /// <summary>Whether its button only works while the skill bar is open.</summary>
    public bool IsSkill => Id.StartsWith("skill", StringComparison.Ordinal);
    public Setting<int> Saved { get; }
    /// <summary>An index into <see cref="KeyBindings.PadControls"/>; other values mean the action's default button.</summary>
    public Setting<int>? SavedPad { get; }

    public string DisplayName => displayNameProvider?.Invoke() is { Length: > 0 } name ? name : fixedDisplayName;
    /// <summary>The chosen key; a stored number that is no key counts as none.</summary>
    public Key CurrentKey => Saved.value is >= (int)Key.None and <= (int)Key.MediaForward ? (Key)Saved.value : DefaultKey;
    public bool IsDefault => CurrentKey == DefaultKey;
}
