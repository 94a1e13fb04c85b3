using System.Net;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>The staff's website: a plain page for everything that has a button for one in the game.</summary>
sealed class Pages(GameWorld world)
{
    public const string Path = "staff/";
    const string Dialogs = "everglow/apopedit";

    static readonly JsonSerializerSettings Readable = new() { NullValueHandling = NullValueHandling.Ignore };

    public async Task Show(Exchange exchange)
    {
        _ = int.TryParse(exchange.Query.Values.FirstOrDefault(), out int id);
        string page = exchange.Rest.ToLowerInvariant();
        var (record, help) = await world.Clock.Ask(() =>
            (JsonConvert.SerializeObject(Find(page, id), Formatting.Indented, Readable), page == Dialogs ? HowToWrite(id) : ""));
        if (record == JsonConvert.Null)
        {
            exchange.Fail(HttpStatusCode.NotFound);
            return;
        }
        string title = WebUtility.HtmlEncode(id == 0 ? exchange.Rest : $"{exchange.Rest} {id}");
        record = WebUtility.HtmlEncode(record);
        exchange.Text($"<!doctype html><title>{title}</title><h1>{title}</h1>{help}<pre>{record}</pre>", "text/html");
    }

    object? Find(string page, int id) => page switch
    {
        Dialogs => world.Data.Dialogs.dialogs.GetValueOrDefault($"{id}")?.Json,
        "everglow/questedit" => world.Data.Quests.GetValueOrDefault(id),
        "everglow/monsters" => Numbers(),
        "everglow/monsteredit" => world.Data.Kinds.GetValueOrDefault(id)?.Being,
        "everglow/mapedit" => world.Data.Places.maps.FirstOrDefault(map => map.areaId == id),
        "shop/edit" => world.Data.Shops.GetValueOrDefault(id),
        "item/edit" => world.Data.Items.GetValueOrDefault(id),
        "account" => world.Heroes.Values.FirstOrDefault(hero => hero.Uid == id) is { } hero ? Public(hero) : null,
        _ => null
    };

    /// <summary>Tells where the words of a dialog stand, and how to change them.</summary>
    string HowToWrite(int id)
    {
        if (!world.Data.Dialogs.dialogs.TryGetValue($"{id}", out var dialog)) return "";
        bool isNew = world.NewDialogs.Has(id);
        if (isNew && world.Folder == null)
            return "<p>This dialog was made in the game. Its words cannot be changed, because this world forgets them when it ends.";
        string file = isNew ? System.IO.Path.Combine(world.Folder!, "world.json")
            : System.IO.Path.Combine(world.Content, "Practice", "dialogs.json");
        string start = isNew ? $"\"ID\":{id},\"name\":{JsonConvert.ToString(dialog.name)}" : $"\"{id}\": {{";
        return $"""
            <p>To change what is said here:
            <ol><li>Close the game, and its server if you have started one apart.
            <li>Open this file in a text editor: <code>{WebUtility.HtmlEncode(file)}</code>
            <li>Search for <code>{WebUtility.HtmlEncode(start)}</code>
            <li>Behind it comes all that you see below. Change the words behind <code>"text"</code> and <code>"label"</code>,
            and save the file.
            </ol>The next start of the game shows them.
            """;
    }

    /// <summary>Every user of this machine can read the page, so it does not say who this is.</summary>
    object Public(Hero hero) => new
    {
        Class = Balance.Class(hero, world.Data).Name, hero.Level, hero.Stats.MaxHP, hero.Access,
        Wears = hero.Things.Values.Where(static thing => thing.Equipped).Select(thing => world.Data.Items[thing.ID].Name)
    };

    /// <summary>Everything that editors ask for by its number or file, with its name.</summary>
    object Numbers() => new
    {
        PeopleAndMonsters = world.Data.Kinds.Values.OrderBy(kind => kind.ID).ToDictionary(kind => kind.ID, kind => kind.Name),
        Music = world.Data.Places.soundtracks.ToDictionary(track => track.SoundtrackID, track => track.Name),
        Pictures = world.Data.Cutscenes.pictures,
        Archives = world.Data.Archives.Values.OrderBy(archive => archive.ID)
            .ToDictionary(archive => archive.ID, archive => archive.Filename)
    };
}
