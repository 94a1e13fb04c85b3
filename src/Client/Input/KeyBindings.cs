using System.Runtime.CompilerServices;
using System.Text;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Settings;

namespace Everglow.Input;

/// <summary>The key and button bindings that the player can change.</summary>
public static class KeyBindings
{
    public const string PrefPrefix = "ctl_key_", PadPrefPrefix = "ctl_pad_";

    /// <summary>The buttons that can be chosen, by the number that is stored.</summary>
    public static readonly IReadOnlyList<string> PadControls =
        [
            "buttonSouth", "buttonEast", "buttonWest", "buttonNorth", "leftShoulder", "rightShoulder", "leftTrigger", "rightTrigger",
            "leftStickPress", "rightStickPress", "select"
        ];

    /// <summary>The characters whose keys have names of their own, in the order of the keys.</summary>
    const string PlainSigns = "`';,./\\[]-=";

    static readonly List<KeyBindingEntry> entries = [];
    static readonly HashSet<Key> reserved =
        [
            Key.W, Key.A, Key.S, Key.D, Key.UpArrow, Key.DownArrow, Key.LeftArrow, Key.RightArrow, Key.Escape, Key.Enter, Key.NumpadEnter,
            Key.R, Key.Slash, Key.C
        ];
    /// <summary>The controller's button that opens and closes the skill bar.</summary>
    public const string SkillBarButton = "leftTrigger";
    /// <summary>These open the character window and the skill bar; no other binding may replace them.</summary>
    static readonly HashSet<string> reservedButtons = ["select", SkillBarButton];
    /// <summary>Uses the first skill, unless the skill bar is open.</summary>
    const string FirstSkillButton = "rightShoulder";

    /// <summary>Whether the next key or button becomes a binding, so that nothing else may react to it.</summary>
    public static bool IsListening { get; set; }

    /// <summary>Creates the table before any setting is loaded, so that the bindings are loaded with all others.</summary>
    [ModuleInitializer]
    internal static void Init()
    {
        Add("interact", "Interact", Key.E, action: "Interact");
        Add("jump", "Jump", Key.Space, InputAction.Jump, "Jump");
        Add("skill1", "Ability Slot 1", Key.Digit1, InputAction.Spell_1, "Skill1");
        Add("skill2", "Ability Slot 2", Key.Digit2, InputAction.Spell_2, "Skill2");
        Add("skill3", "Ability Slot 3", Key.Digit3, InputAction.Spell_3, "Skill3");
        Add("skill4", "Ability Slot 4", Key.Digit4, InputAction.Spell_4, "Skill4");
        Add("skill5", "Ability Slot 5", Key.Digit5, InputAction.Spell_5, "Skill5");
        Add("skill6", "Ability Slot 6", Key.Digit6, InputAction.Spell_6, "Skill6");
        Add("targetNext", "Target Next Enemy", Key.Tab, InputAction.TabTarget);
        Add("hideUI", "Screenshot Mode", Key.Minus, InputAction.UI_Toggle_HideAll);
        Add("inventory", "Inventory", Key.I, InputAction.UI_Toggle_Inventory);
        Add("rest", "Rest", Key.X, InputAction.Rest);
        Add("map", "Map", Key.M, InputAction.UI_Toggle_Map);
        Add("questTracker", "Quest Tracker", Key.Q, action: "QuestTracker");
        Add("questLog", "Quest Log", Key.L, action: "QuestLog");
        Add("friendList", "Friend List", Key.F, action: "FriendList");
        Add("guild", "Guild", Key.G, action: "Guild");
        Add("usersInArea", "Users In Area", Key.U, action: "UsersInArea");
        for (int i = 1; i <= 5; i++)
        {
            int slot = i;
            Add($"emote{slot}", $"Custom Emote {slot}", Key.F1 + slot - 1, action: $"CustomEmote{slot}",
                name: () => CustomEmoteDisplayName(slot));
        }
        entries.Add(new("openOptions", "Main Menu", Key.O, -1, null, "Pause", false, null));
    }

    static void Add(string id, string label, Key key, InputAction? legacy = null, string? action = null, Func<string?>? name = null) =>
        entries.Add(new(id, label, key, legacy is { } number ? (int)number : -1, action, null, true, name));

    /// <summary>The keys of the game's actions that have a binding here.</summary>
    internal static IEnumerable<(string Action, Key Key)> DefaultKeys =>
        entries.Where(static entry => entry.ActionName != null).Select(static entry => (entry.ActionName!, entry.DefaultKey));

    /// <summary>The bindings that this player can change, in the order of the list.</summary>
    public static IReadOnlyList<KeyBindingEntry> Entries => entries.FindAll(IsAvailable);
    public static bool IsAvailable(KeyBindingEntry? entry) => entry != null && (!entry.StaffOnly || StaffAccess);
    public static bool StaffAccess => PlayerIsStaff();
    public static Func<bool> PlayerIsStaff { get; set; } = static () => false;

    // Called in every frame, so it avoids a closure.
    public static KeyBindingEntry? FindById(string? id)
    {
        foreach (var entry in entries)
            if (entry.Id == id) return entry;
        return null;
    }

    public static KeyBindingEntry? FindByKey(Key key) => entries.Find(entry => IsAvailable(entry) && entry.CurrentKey == key);
    public static KeyBindingEntry? FindByPadControl(string? control) => FindByPadControl(control, static _ => true);

    static KeyBindingEntry? FindByPadControl(string? control, Predicate<KeyBindingEntry> counts) =>
        string.IsNullOrEmpty(control) ? null
            : entries.Find(entry => entry.GamepadRebindable && counts(entry) && GamepadControlOf(entry) == control);

    public static Key KeyOf(string id, Key fallback) => FindById(id)?.CurrentKey ?? fallback;
    public static Key OpenOptionsKey => KeyOf("openOptions", Key.O);
    public static Key ScreenshotModeKey => KeyOf("hideUI", Key.Minus);
    public static bool IsReserved(Key key) => reserved.Contains(key);

    /// <summary>Whether the key is a fixed second key of something else, as the digits on the right are for skills.</summary>
    static bool IsSecondKey(KeyBindingEntry entry, Key key) =>
        entries.Exists(other => other != entry && other.LegacyAction >= 0 && other.CurrentKey != key
            && InputManager.GetActionKeys((InputAction)other.LegacyAction)?.Contains(key) == true);

    static bool IsReserved(KeyBindingEntry entry, string control) =>
        reservedButtons.Contains(control) || control == FirstSkillButton && !entry.IsSkill;
    public static bool GamepadBindingsAvailable => GameInput.Instance?.inputActions != null;

    /// <summary>Applies the stored bindings to the game's actions.</summary>
    public static void ApplyAll()
    {
        SettingsManager.Init();
        foreach (var entry in entries) Apply(entry);
    }

    public static void Apply(KeyBindingEntry? entry)
    {
        if (entry == null) return;
        var key = entry.CurrentKey;
        if (entry.LegacyAction >= 0)
        {
            if (entry.IsDefault) InputManager.RestoreDefaultKeys((InputAction)entry.LegacyAction);
            else InputManager.SetKeyOverride((InputAction)entry.LegacyAction, key);
        }
        if (FindBinding(entry.ActionMap, entry.ActionName, binding => binding.Path, "<Keyboard>") is { } keyboard)
            keyboard.Override = entry.IsDefault ? null : "<Keyboard>/" + PathName(key);
        else Binding.Rebound.Raise();
        if (entry.SavedPad is not { } pad
            || FindBinding(entry.GamepadActionMap, entry.GamepadActionName, binding => binding.Path, "<Gamepad>") is not { } button)
            return;
        button.Override = pad >= 0 && pad < PadControls.Count ? "<Gamepad>/" + PadControls[pad] : null;
    }

    static Binding? FindBinding(string? map, string? action, Func<Binding, string> path, string device) =>
        GameInput.Instance?.inputActions.Find(map, action)?.Bindings.Find(binding =>
            !binding.IsComposite && !binding.IsPart && path(binding).StartsWith(device, StringComparison.Ordinal));

    /// <summary>The present button of an entry, or null.</summary>
    public static string? GamepadControlOf(KeyBindingEntry? entry)
    {
        if (FindBinding(entry?.GamepadActionMap, entry?.GamepadActionName, binding => binding.Effective, "<Gamepad>") is not { } button)
            return null;
        return button.Effective[(button.Effective.IndexOf('/') + 1)..];
    }

    public static int PadIndexOf(string? control)
    {
        for (int i = 0; i < PadControls.Count; i++)
            if (PadControls[i] == control) return i;
        return -1;
    }

    /// <summary>Gives an entry another key; the entry that had it gets the old one.</summary>
    public static bool TryRebind(KeyBindingEntry? entry, Key key, out string? error)
    {
        error = entry == null ? "No binding selected."
            : !IsAvailable(entry) ? "Reserved"
            : key == Key.None ? "That key can't be used."
            : IsReserved(key) || IsSecondKey(entry, key) ? "Reserved" : null;
        if (error != null || entry == null) return false;
        if (key == entry.CurrentKey) return true;
        var (holder, previous) = (FindByKey(key), entry.CurrentKey);
        holder?.Saved.Set((int)previous, true, false, true);
        entry.Saved.Set((int)key, true, false, true);
        Store.Save();
        return true;
    }

    /// <summary>Gives an entry another button of the gamepad; the entry that had it gets the old one.</summary>
    public static bool TryRebindPad(KeyBindingEntry? entry, string? control, out string? error)
    {
        error = entry?.SavedPad == null ? "No binding selected."
            : !IsAvailable(entry) || PadIndexOf(control) < 0 || IsReserved(entry, control!) ? "Reserved" : null;
        if (error != null || entry?.SavedPad == null) return false;
        string? current = GamepadControlOf(entry);
        if (current == control) return true;
        // Skills use the buttons only while the skill bar is open, so a swap is needed only among skills or among other actions.
        if (FindByPadControl(control, other => other.IsSkill == entry.IsSkill) is { SavedPad: { } holder })
            holder.Set(PadIndexOf(current), true, false, true);
        entry.SavedPad.Set(PadIndexOf(control), true, false, true);
        Store.Save();
        return true;
    }

    public static void ResetToDefaults()
    {
        foreach (var entry in entries) entry.Saved.ResetToDefault(true, false, true);
        Store.Save();
    }

    public static void ResetPadToDefaults()
    {
        foreach (var entry in entries) entry.SavedPad?.ResetToDefault(true, false, true);
        Store.Save();
    }

    /// <summary>The name of a key as printed on the player's keyboard.</summary>
    public static string DisplayName(Key key) =>
        DisplayName(key, key is >= Key.Backquote and <= Key.Digit0 or >= Key.OEM1 and <= Key.OEM5 ? Keyboard.SignOn(key) : '\0');

    /// <param name="sign">The character printed on it; '\0' if unknown.</param>
    public static string DisplayName(Key key, char sign)
    {
        int known = sign == '\0' ? -1 : PlainSigns.IndexOf(sign);
        if (known >= 0) key = Key.Backquote + known;
        else if (sign != '\0') return char.ToUpperInvariant(sign).ToString();
        string name = key.ToString();
        return key == Key.None ? "Unbound"
            : name.StartsWith("Digit", StringComparison.Ordinal) ? name[5..]
            : name.StartsWith("Numpad", StringComparison.Ordinal) ? "Numpad " + SplitCamelCase(name[6..])
            : SplitCamelCase(name);
    }

    public static string SplitCamelCase(string text)
    {
        var split = new StringBuilder();
        for (int i = 0; i < text.Length; i++)
        {
            if (i > 0 && char.IsUpper(text[i]) && !char.IsUpper(text[i - 1])) split.Append(' ');
            split.Append(text[i]);
        }
        return split.ToString();
    }

    /// <summary>The name of a key in the paths of bindings.</summary>
    public static string PathName(Key key) => Keyboard.NameOf(key);

    /// <summary>The name of a button on the controller in use.</summary>
    public static string GamepadDisplayName(string? control)
    {
        if (string.IsNullOrEmpty(control)) return "Unbound";
        (string PlayStation, string Switch, string Other)? names = control switch
        {
            "buttonSouth" => ("Cross", "B", "A"),
            "buttonEast" => ("Circle", "A", "B"),
            "buttonWest" => ("Square", "Y", "X"),
            "buttonNorth" => ("Triangle", "X", "Y"),
            "leftShoulder" => ("L1", "L", "Left Bumper"),
            "rightShoulder" => ("R1", "R", "Right Bumper"),
            "leftTrigger" => ("L2", "ZL", "Left Trigger"),
            "rightTrigger" => ("R2", "ZR", "Right Trigger"),
            "leftStickPress" => ("L3", "Left Stick", "Left Stick"),
            "rightStickPress" => ("R3", "Right Stick", "Right Stick"),
            "start" => ("Options", "Plus", "Start"),
            "select" => ("Create", "Minus", "Back"),
            _ => null,
        };
        if (names is not { } known) return Controls.Name("<Gamepad>/" + control);
        return GamepadIconResolver.ActiveConsole switch
        {
            GamepadConsole.PlayStation => known.PlayStation,
            GamepadConsole.NintendoSwitch => known.Switch,
            _ => known.Other,
        };
    }

    /// <summary>The name of an emote for players: "/dance2" is "Dance 2".</summary>
    public static string? EmoteDisplayName(string? slashCommand)
    {
        string name = (slashCommand ?? "").TrimStart('/');
        if (name.Length == 0) return null;
        string word = name.TrimEnd("0123456789".ToCharArray());
        if (word.Length > 0 && word.Length < name.Length) name = $"{word.TrimEnd()} {name[word.Length..]}";
        return char.ToUpperInvariant(name[0]) + name[1..];
    }

    public static string? CustomEmoteDisplayName(int slot) => EmoteDisplayName(SettingsManager.GetCustomEmote(slot));
}
