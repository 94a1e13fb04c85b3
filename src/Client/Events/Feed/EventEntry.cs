using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Events;

/// <summary>What the button on an event's card does.</summary>
public enum EventAction { None, JoinMap, Link, Shop }

/// <summary>An announcement by the game's operator.</summary>
public sealed class EventEntry
{
    const string DateFormat = "yyyy-MM-ddTHH:mm:ssZ";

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

    public bool HasEnded(DateTime now) => EndUtc <= now;
    public bool IsLive(DateTime now) => StartUtc <= now && !HasEnded(now);
    public bool IsForLevel(int level) => level >= MinLevel;
    public string Headline => Title != "" ? Title : Body;
    public string ButtonLabel => ButtonText != "" ? ButtonText : Title != "" ? Title : "Go";

    /// <summary>Reads an event of the feed. What is wrong with its button costs only the button.</summary>
    /// <exception cref="FormatException">Why it cannot be shown.</exception>
    public static EventEntry Read(JObject json)
    {
        string? Str(string key) => json[key] switch
        {
            null or { Type: JTokenType.Null } => null,
            { Type: JTokenType.String } text => (string)text!,
            var other => other.ToString(Formatting.None),
        };
        string Trimmed(string key) => Str(key)?.Trim() ?? "";
        static string Plain(string? text) => Util.RemoveHtmlTags(text ?? "").Trim();

        string title = Plain(Str("title")), body = Plain(Str("body") ?? Str("message"));
        if (title == "" && body == "") throw new FormatException("has no title and no body");
        string? start = Str("startUtc") ?? Str("postedUtc") ?? Str("posted") ?? Str("date");
        if (!TryParseUtc(start, out var startUtc))
            throw new FormatException($"start time '{start}' is not a date (use e.g. 2026-10-01T15:00:00Z)");
        string end = Trimmed("endUtc"), image = Trimmed("imageUrl"), id = Trimmed("id");
        if (!TryParseUtc(end, out var endUtc) && end != "") throw new FormatException($"end time '{end}' is not a date");
        if (image != "" && !IsHttpUrl(image)) throw new FormatException($"imageUrl '{image}' is not an http(s) address");

        string value = Trimmed("actionValue");
        var action = Trimmed("action").ToLowerInvariant() switch
        {
            "map" when value != "" => EventAction.JoinMap,
            "link" when IsHttpUrl(value) => EventAction.Link,
            "shop" when value == "" || ShopIdOf(value) > 0 => EventAction.Shop,
            _ => EventAction.None,
        };
        return new()
        {
            // Each id is a line of the list of those that the player has seen.
            Id = (id != "" ? id : $"{startUtc:o}|{(title != "" ? title : body)}").ReplaceLineEndings(" "),
            Title = title, Body = body, ImageUrl = image, StartUtc = startUtc, EndUtc = end != "" ? endUtc : null,
            Action = action, ActionValue = value, ButtonText = Plain(Str("buttonText")),
            MinLevel = int.TryParse(Str("minLevel"), out int level) ? Math.Max(0, level) : 0,
        };
    }

    /// <summary>Writes it as the feed has it.</summary>
    public JObject ToJson()
    {
        var json = new JObject { ["id"] = Id, ["title"] = Title, ["body"] = Body, ["startUtc"] = StartUtc.ToString(DateFormat) };
        if (EndUtc is { } end) json["endUtc"] = end.ToString(DateFormat);
        if (ImageUrl != "") json["imageUrl"] = ImageUrl;
        if (MinLevel > 0) json["minLevel"] = MinLevel;
        if (Action == EventAction.None) return json;
        json["action"] = Action switch { EventAction.JoinMap => "map", EventAction.Link => "link", _ => "shop" };
        if (ActionValue != "") json["actionValue"] = ActionValue;
        if (ButtonText != "") json["buttonText"] = ButtonText;
        return json;
    }

    /// <summary>Reads a time; one without a zone is UTC.</summary>
    static bool TryParseUtc(string? text, out DateTime utc) =>
        DateTime.TryParse(text, null, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out utc);

    static bool IsHttpUrl(string text) => Uri.TryCreate(text, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https";

    /// <summary>The number of a shop, or 0.</summary>
    public static int ShopIdOf(string text) => int.TryParse(text, NumberStyles.None, null, out int id) ? id : 0;
}
