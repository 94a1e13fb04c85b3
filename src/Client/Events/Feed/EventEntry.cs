using System.Diagnostics.CodeAnalysis;
using Everglow.Engine.Platform;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Events;

/// <summary>What the button on an event's card does.</summary>
public enum EventAction { None, JoinMap, Link, Shop }

/// <summary>An announcement by the game's operator.</summary>
public sealed class EventEntry
{
    const string DateFormat = "yyyy-MM-ddTHH:mm:ssZ";
    const int LongestLine = 200, LongestBody = EventsService.MaxKeyCharacters;

    public string Id = "", Title = "", Body = "", ImageUrl = "";
    public DateTime StartUtc;
    /// <summary>Null if it has no end.</summary>
    public DateTime? EndUtc;
    public EventAction Action;
    /// <summary>The map, web address or shop that the button leads to; for the list of all shops it is empty.</summary>
    public string ActionValue = "";
    public string ButtonText = "";
    /// <summary>The level from which players see it.</summary>
    public int MinLevel;

    public bool HasStarted(DateTime now) => StartUtc <= now;
    public bool HasEnded(DateTime now) => EndUtc <= now;
    public bool IsLive(DateTime now) => HasStarted(now) && !HasEnded(now);
    public bool IsForLevel(int level) => level >= MinLevel;
    public string Headline => Title != "" ? Title : Body;
    public bool HasButton => Action != EventAction.None;
    public string ButtonLabel => ButtonText != "" ? ButtonText : Title != "" ? Title : "Go";

    /// <summary>Reads an event of the feed. What is wrong with its button costs only the button.</summary>
    /// <param name="json">An element of the feed.</param>
    /// <param name="entry">The event.</param>
    /// <param name="problem">Why it cannot be shown.</param>
    public static bool TryFromJson(JObject json, [NotNullWhen(true)] out EventEntry? entry, out string problem)
    {
        string Trimmed(string key) => Str(json, key)?.Trim() ?? "";
        static string Plain(string? text, int longest = LongestLine) => Util.Cut(Util.RemoveHtmlTags(text ?? "").Trim(), longest);

        entry = null;
        string title = Plain(Str(json, "title")), body = Plain(Str(json, "body") ?? Str(json, "message"), LongestBody);
        string? start = Str(json, "startUtc") ?? Str(json, "postedUtc") ?? Str(json, "posted") ?? Str(json, "date");
        string end = Trimmed("endUtc"), image = Trimmed("imageUrl"), id = Trimmed("id");
        bool hasStart = TryParseUtc(start, out var startUtc), hasEnd = TryParseUtc(end, out var endUtc);
        problem = title == "" && body == "" ? "has no title and no body"
            : !hasStart ? $"start time '{start}' is not a date (use e.g. 2026-10-01T15:00:00Z)"
            : !hasEnd && end != "" ? $"end time '{end}' is not a date"
            : image != "" && !Http.IsAddress(image, out _) ? $"imageUrl '{image}' is not an http(s) address" : "";
        if (problem != "") return false;

        var (action, value) = (ParseAction(Trimmed("action")), Trimmed("actionValue"));
        entry = new()
        {
            // Each id is a line of the list of those that the player has seen.
            Id = Util.Cut((id != "" ? id : $"{startUtc:o}|{(title != "" ? title : body)}").ReplaceLineEndings(" "), LongestLine),
            Title = title, Body = body, ImageUrl = image, StartUtc = startUtc, EndUtc = hasEnd ? endUtc : null,
            MinLevel = int.TryParse(Str(json, "minLevel"), out int level) ? Math.Max(0, level) : 0,
        };
        if (LeadsSomewhere(action, value))
            (entry.Action, entry.ActionValue, entry.ButtonText) = (action, value, Plain(Str(json, "buttonText")));
        return true;
    }

    /// <summary>The text of a member, or null without one. Anything else is told as text.</summary>
    static string? Str(JObject json, string key) => json[key] switch
    {
        null or { Type: JTokenType.Null } => null,
        { Type: JTokenType.String } text => (string)text!,
        var other => other.ToString(Formatting.None),
    };

    static bool LeadsSomewhere(EventAction action, string value) => action switch
    {
        EventAction.JoinMap => value != "",
        EventAction.Link => Http.IsAddress(value, out _),
        EventAction.Shop => value == "" || IsShopId(value),
        _ => false,
    };

    /// <summary>Writes it as the feed has it.</summary>
    public JObject ToJson()
    {
        var json = new JObject { ["id"] = Id, ["title"] = Title, ["body"] = Body, ["startUtc"] = StartUtc.ToString(DateFormat) };
        if (EndUtc is { } end) json["endUtc"] = end.ToString(DateFormat);
        if (ImageUrl != "") json["imageUrl"] = ImageUrl;
        if (MinLevel > 0) json["minLevel"] = MinLevel;
        if (!HasButton) return json;
        json["action"] = ActionKey(Action);
        if (ActionValue != "") json["actionValue"] = ActionValue;
        if (ButtonText != "") json["buttonText"] = ButtonText;
        return json;
    }

    /// <summary>Reads a time; one without a zone is UTC.</summary>
    static bool TryParseUtc(string? text, out DateTime utc) =>
        DateTime.TryParse(text, null, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out utc);

    /// <summary>Whether it is the number of a shop.</summary>
    public static bool IsShopId(string text) => int.TryParse(text, NumberStyles.None, null, out int id) && id > 0;

    static string ActionKey(EventAction action) => action switch
    {
        EventAction.JoinMap => "map", EventAction.Link => "link", EventAction.Shop => "shop", _ => "",
    };

    static EventAction ParseAction(string text) => text.ToLowerInvariant() switch
    {
        "map" => EventAction.JoinMap, "link" => EventAction.Link, "shop" => EventAction.Shop, _ => EventAction.None,
    };
}
