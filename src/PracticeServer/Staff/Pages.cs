using System.Net;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>The staff's website: a plain page for everything that has a button for one in the game.</summary>
sealed class Pages(GameWorld world)
{
    public const string Path = "staff/";

    static readonly JsonSerializerSettings Readable = new() { NullValueHandling = NullValueHandling.Ignore };

    public async Task Show(Exchange exchange)
    {
        _ = int.TryParse(exchange.Query.Values.FirstOrDefault(), out int id);
        string page = exchange.Rest.ToLowerInvariant();
        string record = await world.Clock.Ask(() => JsonConvert.SerializeObject(Find(page, id), Formatting.Indented, Readable));
        if (record == JsonConvert.Null)
        {
            exchange.Fail(HttpStatusCode.NotFound);
            return;
        }
        string title = WebUtility.HtmlEncode(id == 0 ? exchange.Rest : $"{exchange.Rest} {id}");
        exchange.Text($"<!doctype html><title>{title}</title><h1>{title}</h1><pre>{WebUtility.HtmlEncode(record)}</pre>", "text/html");
    }

    object? Find(string page, int id) => page switch
    {
        "everglow/apopedit" => world.Data.Dialogs.dialogs.GetValueOrDefault(id.ToString()),
        "everglow/questedit" => world.Data.Quests.GetValueOrDefault(id),
        "everglow/monsters" => Numbers(),
        "everglow/monsteredit" => world.Data.Kinds.GetValueOrDefault(id)?.Being,
        "everglow/mapedit" => world.Data.Places.maps.FirstOrDefault(map => map.areaId == id),
        "shop/edit" => world.Data.Shops.GetValueOrDefault(id),
        "item/edit" => world.Data.Items.GetValueOrDefault(id),
        "account" => world.Heroes.Values.FirstOrDefault(hero => hero.Uid == id) is { } hero ? Public(hero) : null,
        _ => null
    };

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
