using System.Net;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>The account service: sign-up, upgrade of guest accounts, and the pages that open in a browser.</summary>
sealed class AccountService(GameWorld world)
{
    public void Map(WebServices services)
    {
        foreach (string start in new[] { "/", "/game/" })
        {
            services.Post(start + "GameSignup/Morv", SignUp);
            services.Open("POST", start + "webapi/Register/Now", Register);
            services.Open("GET", start + "Login/Forgot", Forgotten);
            services.Open("GET", start + "Store", static exchange =>
                Page(exchange, "The store", "The shelves are empty, and so is the till. Everybody is in the game."));
            services.Open("GET", start + "char/", exchange => Character(exchange, exchange.Rest));
            services.Open("GET", start + "CharPage", exchange => Character(exchange, exchange.Query.GetValueOrDefault("id", "")));
        }
    }

    /// <summary>Tells how to get in again without the password. Only whoever owns the files of the world can do that.</summary>
    async Task Forgotten(Exchange exchange)
    {
        string? folder = await world.Clock.Ask(() => world.Folder);
        await Page(exchange, "Forgot your password?", "Names that never signed up get in with any password. Even the wrong one.<p>"
            + (folder == null ? "All others need their own, until this world ends and forgets everybody." : $"""
            All others need their own, and nobody can look it up. But the world is yours, so you can let your hero in without it:
            <ol><li>Close the game, and its server if you have started one apart.
            <li>Open this file in a text editor: <code>{WebUtility.HtmlEncode(Path.Combine(folder, "world.json"))}</code>
            <li>Search for the name of your hero. It stands there like this: <code>"Name":"Wilmot"</code>
            <li>Behind it comes the word <code>Password</code>. Change it to <code>Forgotten</code>, and save the file.</ol>
            From then on, any password opens this hero too.
            """));
    }

    static Task Character(Exchange exchange, string name) => Page(exchange, name, "Last seen near the fountain, standing.");

    async Task SignUp(Exchange exchange)
    {
        var form = exchange.Form;
        var password = await Password.Of(form["PP"]);
        string? problem = await world.Clock.Ask(() => world.Accounts.Create(form["UU"], password, form));
        exchange.Json(await Answer("signup", new JObject { ["status"] = problem == null ? "success" : "error", ["msg"] = problem ?? "",
            ["email"] = form["email"], ["userid"] = 0 }));
    }

    async Task Register(Exchange exchange)
    {
        string proof = exchange.Authorization;
        string[] parts = proof.StartsWith("Bearer ", StringComparison.Ordinal) ? proof[7..].Split(':', 2) : [];
        var form = ReadJson(exchange);
        Account? Guest() => parts.Length == 2 && int.TryParse(parts[0], out int id) ? world.Accounts.Find(id, parts[1]) : null;
        // A stranger must not keep the processors busy with passwords.
        bool isKnown = await world.Clock.Ask(() => Guest() != null);
        var password = isKnown && (string?)form["pass"] is { Length: > 0 } typed ? await Password.Of(typed) : null;
        string? problem = await world.Clock.Ask(() => Guest() is { } account
            ? world.Accounts.Upgrade(account, (string?)form["email"] ?? "", password) : "Please sign in again.");
        exchange.Json(await Answer("register",
            new JObject { ["success"] = problem == null, ["message"] = problem ?? "Welcome for good." }));
    }

    Task<JObject> Answer(string what, JObject answer) => world.Clock.Ask(() => world.Trouble.Change(what, answer));

    static JObject ReadJson(Exchange exchange)
    {
        try { return JObject.Parse(exchange.Body); }
        catch (JsonException) { return []; }
    }

    static Task Page(Exchange exchange, string title, string text)
    {
        exchange.Text($"<!doctype html><title>{WebUtility.HtmlEncode(title)}</title><h1>{WebUtility.HtmlEncode(title)}</h1><p>{text}</p>",
            "text/html");
        return Task.CompletedTask;
    }
}
