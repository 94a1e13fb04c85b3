using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>All cutscenes: those of the practice world, and what staff have made of them or added.</summary>
sealed class Films(GameWorld world) : StaffRecords("films")
{
    const int Most = 200;

    readonly Dictionary<string, string> saved = [];

    /// <summary>One as JSON text, with escaped angle brackets.</summary>
    public string? Find(string id) => saved.GetValueOrDefault(id)
        ?? world.Data.Cutscenes.cutscenes.GetValueOrDefault(id)?.Json.ToString(Formatting.None).Replace("<", "&lt;").Replace(">", "&gt;");

    /// <summary>Keeps one, which plays from now on, and tells its number.</summary>
    /// <param name="id">The number of the one that it replaces; without one it is new.</param>
    /// <param name="text">The film, as <see cref="Find"/> hands it out.</param>
    /// <param name="staff">Who saves it.</param>
    /// <exception cref="FormatException">It cannot play, or cannot stay; the message says why.</exception>
    public int Save(string id, string text, string staff)
    {
        int number = 0;
        if (id is not ("" or "0") && (!int.TryParse(id, out number) || number < 1))
            throw new FormatException($"'{id}' is no number of a film.");
        if (new CutsceneCheck(world.Names).Problems(Pages(text)).FirstOrDefault() is { } problem)
            throw new FormatException($"It would not play. {problem}.");
        if (saved.Count >= Most && !saved.ContainsKey($"{number}")) throw new FormatException("There is no room for another film.");
        if (number == 0) number = NextNumber(other => Find($"{other}") != null);
        string key = $"{number}";
        if (IsNewsTo(staff, key)) throw new FormatException($"Somebody has just saved film {number}. Please look at it, and try again.");
        Note(world, key, staff);
        world.Remember(saved, key);
        saved[key] = text;
        Keep(world, key, text);
        return number;
    }

    /// <summary>Clients play a film without what no longer exists, and staff can still mend it.</summary>
    protected override void Use(string id, JToken record, Action<string> leftOut) =>
        saved[id] = (string?)record ?? throw new InvalidDataException("this is no film");

    static string[][] Pages(string text)
    {
        try
        {
            var film = JObject.Parse(text.Replace("&lt;", "<").Replace("&gt;", ">"));
            return film["frames"]?.ToObject<string?[][]>()?.Select(page => page.Select(line => line ?? "").ToArray()).ToArray()
                ?? throw new FormatException("A film has pages.");
        }
        catch (Exception error) when (error is JsonException or ArgumentNullException) { throw new FormatException("This is no film."); }
    }
}
