namespace Everglow.PracticeServer;

/// <summary>What the button on an event's card does.</summary>
enum NewsAction { Map, Link, Shop }

/// <summary>All of "events.json".</summary>
sealed record EventsFile(string about, News[] events) : Entry;

/// <summary>An event; its times count from the beginning of this day, in hours.</summary>
sealed record News(string id, string title, string body, int from, int? until, string? image, NewsAction? action, string? actionValue,
    string? buttonText, int minLevel = 0) : Entry;
