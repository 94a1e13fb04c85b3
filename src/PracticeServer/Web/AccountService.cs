using System.Net;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>The account service: sign-up, upgrade of guest accounts, and the pages that open in a browser.</summary>
sealed class AccountService(GameWorld world)
{
    public void Map(WebApplication app)
    {
        foreach (var start in new[] { "/", "/game/" })
        {
            app.MapPost(start + "GameSignup/Morv", (RequestDelegate)SignUp);
            app.MapPost(start + "webapi/Register/Now", (RequestDelegate)Register);
            app.MapGet(start + "Login/Forgot", (RequestDelegate)(context =>
                Page(context, "Forgot your password?", "Names that never signed up get in with any password. Even the wrong one.")));
            app.MapGet(start + "char/{name}", (RequestDelegate)(context =>
                Page(context, (string)context.Request.RouteValues["name"]!, "Last seen near the fountain, standing.")));
        }
    }

    async Task SignUp(HttpContext context)
    {
        var form = await context.Form();
        var problem = await world.Clock.Ask(() => world.Accounts.Create(form["UU"], form));
        await context.Json(await Answer("signup", new JObject { ["status"] = problem is null ? "success" : "error", ["msg"] = problem ?? "",
            ["email"] = form["email"], ["userid"] = 0 }));
    }

    async Task Register(HttpContext context)
    {
        var proof = context.Request.Headers.Authorization.ToString();
        var parts = proof.StartsWith("Bearer ", StringComparison.Ordinal) ? proof[7..].Split(':', 2) : [];
        var form = await ReadForm(context);
        var problem = await world.Clock.Ask(() => parts.Length == 2 && int.TryParse(parts[0], out var id)
            && world.Accounts.Find(id, parts[1]) is { } account
            ? world.Accounts.Upgrade(account, (string?)form["email"] ?? "", (string?)form["pass"] ?? "") : "Please sign in again.");
        await context.Json(await Answer("register",
            new JObject { ["success"] = problem is null, ["message"] = problem ?? "Welcome for good." }));
    }

    Task<JObject> Answer(string what, JObject answer) => world.Clock.Ask(() => world.Trouble.Change(what, answer));

    static async Task<JObject> ReadForm(HttpContext context)
    {
        using var reader = new StreamReader(context.Request.Body);
        try { return JObject.Parse(await reader.ReadToEndAsync()); }
        catch (JsonException) { return []; }
    }

    static Task Page(HttpContext context, string title, string text) =>
        context.Text($"<!doctype html><title>{WebUtility.HtmlEncode(title)}</title><h1>{WebUtility.HtmlEncode(title)}</h1><p>{text}</p>",
            "text/html");
}
