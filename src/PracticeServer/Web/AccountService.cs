using System.Net;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Web;

/// <summary>The operator's account service: sign-up, guest upgrade, and the pages that open in a browser.</summary>
sealed class AccountService(GameWorld world)
{
    public void Map(WebApplication app)
    {
        foreach (var start in new[] { "/", "/game/" })
        {
            app.MapPost(start + "GameSignup/Morv", (RequestDelegate)SignUp);
            app.MapPost(start + "webapi/Register/Now", (RequestDelegate)Register);
            app.MapGet(start + "Login/Forgot", (RequestDelegate)(context =>
                Page(context, "Forgot your password?", "Any password opens the practice world. Even the wrong one.")));
            app.MapGet(start + "char/{name}", (RequestDelegate)(context =>
                Page(context, (string)context.Request.RouteValues["name"]!, "Last seen near the fountain, standing.")));
        }
    }

    async Task SignUp(HttpContext context)
    {
        var form = await context.Form();
        var problem = await world.Clock.Ask(() => world.Accounts.Create(form["UU"], form));
        await context.Json(new JObject { ["status"] = problem is null ? "success" : "error", ["msg"] = problem
            ?? "", ["email"] = form["email"], ["userid"] = 0 });
    }

    async Task Register(HttpContext context)
    {
        var proof = context.Request.Headers.Authorization.ToString();
        var parts = proof.StartsWith("Bearer ", StringComparison.Ordinal) ? proof[7..].Split(':', 2) : [];
        var email = await ReadEmail(context);
        var known = parts.Length == 2 && int.TryParse(parts[0], out var id) && await world.Clock.Ask(() => world.Accounts.Find(id, parts[1]) is not null);
        await context.Json(new JObject
        {
            ["success"] = known && email, ["message"] = !known ? "Please sign in again." : !email ? "That is no e-mail address." : "Welcome for good."
        });
    }

    static async Task<bool> ReadEmail(HttpContext context)
    {
        using var reader = new StreamReader(context.Request.Body);
        try { return ((string?)JObject.Parse(await reader.ReadToEndAsync())["email"])?.Contains('@') == true; }
        catch (JsonException) { return false; }
    }

    static Task Page(HttpContext context, string title, string text) =>
        context.Text($"<!doctype html><title>{WebUtility.HtmlEncode(title)}</title><h1>{WebUtility.HtmlEncode(title)}</h1><p>{text}</p>", "text/html");
}
