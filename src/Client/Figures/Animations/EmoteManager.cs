using Everglow.Entities;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Figures;

/// <summary>An emote: its command and its animation.</summary>
public sealed class Emote
{
    public string slashCommand = "", animationState = "";
    public bool loopForever;
    public float loops;
}

/// <summary>Knows all emotes, by their command and by their animation.</summary>
public sealed class EmoteManager : Component
{
    public const string Jump = "Em_Jump";

    public static EmoteManager? Instance { get; private set; }

    public List<Emote> emotes = [];

    protected override void OnCreated() => Instance = this;

    protected override void OnDestroyed()
    {
        if (Instance == this) Instance = null;
    }

    /// <summary>The emote of a command, with or without its slash.</summary>
    public Emote? GetEmote(string name)
    {
        string command = name.StartsWith('/') ? name : "/" + name;
        return emotes.Find(emote => emote.slashCommand.Equals(command, StringComparison.OrdinalIgnoreCase));
    }

    public bool EmoteAnimationStateExists(string? name) =>
        emotes.Exists(emote => emote.animationState.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>Plays the emote that the player has put on one of the five keys.</summary>
    public static void PlayCustomEmoteSlot(int slot)
    {
        if (Instance is not { } known || Tellum.Instance is not { } line) return;
        string word = SettingsManager.GetCustomEmote(slot);
        if (word == "") ChatLines.Warn($"Custom Emote {slot} has no emote set. Use /setemote {slot} <emote>");
        else if (known.GetEmote(word) is { } emote) line.sendRequest(new RequestEmote(emote.animationState));
        else ChatLines.Warn($"Custom Emote {slot} is set to {word}, which is not an emote any more. Use /setemote {slot} <emote>");
    }

    [ChatCommand("setemote")]
    static void HandleSetEmote(string[] words)
    {
        int slots = SettingsManager.CustomEmoteSlots;
        if (words.Length != 3 || !int.TryParse(words[1], out int slot) || slot < 1 || slot > slots)
        {
            ChatLines.Warn($"Usage: /setemote <1-{slots}> <emote>   e.g. /setemote 2 dance");
            return;
        }
        string emote = words[2].StartsWith('/') ? words[2] : "/" + words[2];
        if (Instance?.GetEmote(emote) == null)
        {
            ChatLines.Warn($"There is no emote called {emote}.");
            return;
        }
        SettingsManager.SaveCustomEmote(slot, emote);
        string key = KeyBindings.FindById("emote" + slot) is { } binding ? $" ({KeyBindings.DisplayName(binding.CurrentKey)})" : "";
        ChatLines.Notice($"Custom Emote {slot} is now {emote}{key}");
    }

    /// <summary>Picks one of several names separated by commas.</summary>
    public static string PickRandomIfCommas(string? input)
    {
        if (string.IsNullOrWhiteSpace(input)) return input ?? "";
        string[] words = input.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        return words.Length == 0 ? "" : words[Random.Shared.Next(words.Length)];
    }
}
