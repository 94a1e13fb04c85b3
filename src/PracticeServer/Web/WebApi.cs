using System.Net;

namespace Everglow.PracticeServer;

/// <summary>The game's web API: variables, sign-in, servers, classes for new characters, and records by number.</summary>
sealed class WebApi(GameWorld world)
{
    const int MostRecords = 500;

    public void Map(WebServices services)
    {
        services.Open("GET", "/game/api/Data/EverglowVars", Variables);
        services.Open("POST", "/game/api/login/noweverglow", SignIn);
        services.Post("/game/api/Login/NewUserValidateName", CheckName);
        services.Get("/game/api/data/Servers", async exchange => exchange.Json(await world.Clock.Ask(Servers)));
        services.Get("/game/api/Data/GetBaseClasses", async exchange => exchange.Json(await world.Clock.Ask(BaseClasses)));
        services.Get("/game/api/Data/Events", Events);
        services.Get("/game/api/data/GetAssetBundlesByIDs", exchange => Many(exchange, id => world.Data.Archive(id)));
        services.Get("/game/api/data/GetMonsterData", exchange => Many(exchange, MonsterRecord));
        services.Get("/game/api/data/getsoundtracks", exchange => Many(exchange, Soundtrack));
        services.Post("/game/api/tweak/DialoggerSave", SaveScene);
        services.Post("/game/api/tweak/DialoggerLoad", LoadScene);
        services.Post("/game/api/tweak/CreateNewApop", CreateDialog);
    }

    async Task Variables(Exchange exchange)
    {
        static JObject Variable(string name, string value) => new() { ["sInfo"] = name, ["live"] = value, ["test"] = value };
        // Who misses his hero reads why before he signs in.
        string news = await world.Clock.Ask(() => string.Join('\n', world.News));
        var all = new JArray(Variable("everglowRelease", "The Long Light"), Variable("everglowMessage",
            news != "" ? news : "The lamps are lit, the wood is not. Marla in Tallowby could use a hand."));
        if (world.Trouble.Version != "none") all.Add(Variable("everglowClientVersion", world.Trouble.Version));
        exchange.Json(all);
    }

    Task Events(Exchange exchange)
    {
        exchange.Json(Feed.Write(world.Data, DateTime.UtcNow.Date));
        return Task.CompletedTask;
    }

    async Task SignIn(Exchange exchange)
    {
        if (!exchange.IsOwn)
        {
            exchange.Json(Refusal(GameWorld.OtherKey));          // which the player can read, unlike an error
            return;
        }
        var form = exchange.Form;
        if (world.Trouble.Status > 0)
        {
            exchange.Status = world.Trouble.Status;
            exchange.Text(string.Join(", ", form));
            return;
        }
        exchange.Json(await world.Accounts.Try(form["user"], form["pass"], isOwner =>
        {
            if (world.Trouble.Refuse is { } reason) return Refusal(reason);
            if (!isOwner) return Refusal("That is not the password of this hero.");
            if (world.Accounts.SignIn(form["user"]) is { } account) return Welcome(account);
            return Refusal(form["user"].Trim() == "" ? "Please type a name. Any name will do." : "Nobody new can be called that.");
        }));
    }

    static JObject Refusal(string reason) => new() { ["bSuccess"] = false, ["sMsg"] = reason };

    JObject Welcome(Account account)
    {
        var hero = account.Hero;
        // The client expects the archive with the figures first.
        var archives = world.Data.Archives.Values.OrderBy(a => a.Name == "Characters" ? 0 : 1);
        return world.Trouble.Change("signin", new JObject
        {
            ["bSuccess"] = true, ["sMsg"] = "",
            ["account"] = new JObject
            {
                ["userid"] = hero.Uid, ["iAccess"] = hero.Access, ["iUpg"] = 1, ["iAge"] = 30, ["iLevel"] = hero.Level,
                ["mobileLevel"] = hero.Level, ["mobileGold"] = hero.Gold, ["mobileExp"] = hero.Exp, ["iUpgDays"] = hero.UpgradeDays,
                ["iGold"] = hero.Gold, ["iCoins"] = hero.Coins, ["sToken"] = account.Token, ["strEmail"] = hero.Email,
                ["strCountryCode"] = "", ["unm"] = account.Name,
                ["dUpgExp"] = DateTime.UtcNow.AddDays(hero.UpgradeDays).ToString("yyyy-MM-ddTHH:mm:ss"),
                ["dCreated"] = "2026-01-01T00:00:00", ["chars"] = new JArray(Records.User(hero, world.Data, isOwn: true))
            },
            ["bundles"] = new JObject(archives.Select(a => new JProperty(a.Name, a.Record()))),
            ["servers"] = Servers()
        });
    }

    JArray Servers() =>
    [
        new JObject
        {
            ["Name"] = "Practice", ["IP"] = "127.0.0.1", ["Port"] = world.GamePort, ["playerCount"] = world.Heroes.Count,
            ["maxPlayers"] = 1000, ["Online"] = true, ["chatOptions"] = 0, ["upgradeOnly"] = false, ["Language"] = "en", ["Level"] = 0,
            ["AccessLevel"] = 0
        }
    ];

    async Task CheckName(Exchange exchange)
    {
        string name = exchange.Form["name"].Trim();
        exchange.Text(await world.Clock.Ask(() => name == "" ? "error:Please type a name."
            : !Accounts.IsName(name) ? "error:A name has letters, digits and blanks."
            : world.Accounts.IsFree(name) ? "success" : "error:That name is taken."));
    }

    JObject BaseClasses()
    {
        var looks = new[]
        {
            ("Warrior", ClassItem.Hearthguard), ("Rogue", ClassItem.Farlight), ("Mage", ClassItem.Lampwright),
            ("Healer", ClassItem.Warmhand)
        };
        return world.Trouble.Change("classes", new JObject
        {
            ["items"] = new JArray(looks.Select(l =>
            {
                var item = world.Data.ItemRecord((int)l.Item2);
                item["Name"] = l.Item1;
                return item;
            })),
            ["titles"] = new JObject(looks.Select(l => new JProperty(l.Item1, l.Item2.ToString()))),
            ["weapons"] = new JObject(looks.Select(l =>
                new JProperty(l.Item1, world.Data.WornRecord(world.Data.Classes[(int)l.Item2].weapon)))),
            ["hairs"] = new JArray(world.Data.Hair.Select(h => new JObject
            {
                ["ID"] = h.HairID, ["Name"] = h.sName, ["Filename"] = h.sFile, ["Gender"] = h.sGen,
                ["Bundle"] = world.Data.Archive(h.bundle)
            })),
            ["character_bundle"] = world.Data.Archives.Values.First(a => a.Name == "Characters").Copy()
        });
    }

    async Task Many(Exchange exchange, Func<int, JObject?> find)
    {
        var ids = exchange.Query["ids"].Split(',').Take(MostRecords).Select(text => int.TryParse(text, out int id) ? id : -1).ToList();
        exchange.Json(await world.Clock.Ask(() => new JArray(ids.Select(find).OfType<JObject>())));
    }

    JObject? MonsterRecord(int id)
    {
        var kind = world.Data.Kinds.GetValueOrDefault(id)
            ?? (world.Find(id) is { IsCompanion: true } rival ? Duels.Double(rival, world.Data) : null);
        if (kind == null) return null;
        var record = new Creature(kind, new Spawn("", "", id, id, 0, 0)).Record(world.Data);
        record["Name"] = kind.Name;
        return record;
    }

    JObject? Soundtrack(int id)
    {
        if (world.Data.Places.soundtracks.FirstOrDefault(s => s.SoundtrackID == id)?.Copy() is not { } record) return null;
        record["assetbundleData"] = world.Data.Archive((int)record["Bundle"]!);
        record.Remove("Bundle");
        return record;
    }

    Task SaveScene(Exchange exchange) =>
        ForStaff(exchange, form => world.Films.Save(form["id"], form["json"], form["staff"]).ToString(), true);

    Task LoadScene(Exchange exchange) =>
        ForStaff(exchange, form => world.Films.Find(form["id"]) ?? throw new FormatException($"There is no film {form["id"]}."));

    Task CreateDialog(Exchange exchange) => ForStaff(exchange, form =>
    {
        if (!int.TryParse(form["npcID"], out int npc) || !world.Data.Kinds.TryGetValue(npc, out var kind))
            throw new FormatException($"There is no NPC {form["npcID"]}.");
        return new JObject { ["ID"] = $"{world.NewDialogs.Create(kind)}" }.ToString();
    }, true);

    /// <summary>Answers a form that carries the login of staff, or refuses it with the reason.</summary>
    /// <param name="stores">Whether it stores something, which is on the disk before the answer.</param>
    async Task ForStaff(Exchange exchange, Func<IReadOnlyDictionary<string, string>, string> act, bool stores = false)
    {
        var form = exchange.Form;
        var isStored = Task.FromResult(true);
        var (answer, status) = await world.Accounts.Try(form["staff"], form["s_key"], isOwner =>
        {
            if (!isOwner || !Accounts.IsStaff(form["staff"], form["s_key"]))
                return ("This is not the login of anybody from staff.", HttpStatusCode.Forbidden);
            if (stores && world.WhyNotStored is { } why) return (why, HttpStatusCode.InternalServerError);
            try
            {
                string done = act(form);
                if (stores) isStored = IsStored();
                return (done, HttpStatusCode.OK);
            }
            catch (FormatException refusal) { return (refusal.Message, HttpStatusCode.BadRequest); }
        });
        if (!await isStored) (answer, status) = (WorldStore.Fails, HttpStatusCode.InternalServerError);
        exchange.Status = (int)status;
        exchange.Text(answer);
    }

    /// <summary>Whether all that has happened until now is on the disk.</summary>
    Task<bool> IsStored()
    {
        var end = new TaskCompletionSource<bool>(TaskCreationOptions.RunContinuationsAsynchronously);
        world.WhenStored(isWritten => end.TrySetResult(isWritten));
        return end.Task;
    }
}
