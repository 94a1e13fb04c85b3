using System.Net;

namespace Everglow.PracticeServer;

/// <summary>The addresses of the web API, the account service, archives, images and pages for staff.</summary>
sealed class WebServices
{
    readonly List<(string Method, string Path, Func<Exchange, Task> Handle, bool IsOpen)> all = [];
    readonly GameWorld world;
    readonly ArchiveStore archives;

    public WebServices(GameWorld world, ArchiveStore archives)
    {
        (this.world, this.archives) = (world, archives);
        new WebApi(world).Map(this);
        new AccountService(world).Map(this);
        Get("/game/assetbundles/android/", SendArchive);
        Get("/game/images/", SendImage);
        Get("/game/statues/", SendStatue);
        Open("GET", "/game/" + Pages.Path, new Pages(world).Show);
    }

    /// <summary>A path that ends with a slash stands for everything below it.</summary>
    public void Get(string path, Func<Exchange, Task> handle) => all.Add(("GET", path, handle, false));

    public void Post(string path, Func<Exchange, Task> handle) => all.Add(("POST", path, handle, false));

    /// <summary>Adds what answers without the key too, which a browser does not know.</summary>
    /// <remarks>Every user of this machine can ask for it. So it tells nothing about players, and only another proof lets it act.</remarks>
    public void Open(string method, string path, Func<Exchange, Task> handle) => all.Add((method, path, handle, true));

    public bool IsOwn(Exchange exchange) => world.IsKey(exchange.Key);

    public async Task Answer(Exchange exchange)
    {
        if (exchange.IsForeign(world.Address.Port))
        {
            exchange.Fail(HttpStatusCode.Forbidden);
            return;
        }
        try
        {
            if (world.Trouble.Delay > 0 && !exchange.Path.Contains("/practice/")) await world.Clock.Wait(world.Trouble.Delay);
            await Find(exchange)(exchange);
        }
        catch (Exception e)
        {
            world.Log.Say($"{exchange.Path} failed: {e.Message}");
            exchange.Fail(HttpStatusCode.InternalServerError);
        }
    }

    Func<Exchange, Task> Find(Exchange exchange)
    {
        string method = exchange.Method == "HEAD" ? "GET" : exchange.Method;
        foreach (var (served, path, handle, isOpen) in all)
        {
            if (served != method || !exchange.Path.StartsWith(path, StringComparison.OrdinalIgnoreCase)) continue;
            exchange.Rest = exchange.Path[path.Length..];
            if (exchange.Rest == "" || path.EndsWith('/')) return isOpen || exchange.IsOwn ? handle : Refuse;
        }
        return Nothing;
    }

    static Task Refuse(Exchange exchange)
    {
        exchange.Status = (int)HttpStatusCode.Forbidden;
        exchange.Text(GameWorld.OtherKey);
        return Task.CompletedTask;
    }

    static Task Nothing(Exchange exchange)
    {
        exchange.Fail(HttpStatusCode.NotFound);
        return Task.CompletedTask;
    }

    async Task SendArchive(Exchange exchange)
    {
        if (await archives.Get(exchange.Rest) is { } zip) exchange.Bytes(zip, "application/zip");
        else Miss(exchange, "archive");
    }

    /// <summary>The practice server has no sculptor: there is one statue for the women and one for the men of each class.</summary>
    async Task SendStatue(Exchange exchange)
    {
        _ = int.TryParse(Path.GetFileNameWithoutExtension(exchange.Rest), out int id);
        string likeness = await world.Clock.Ask(() =>
            world.Accounts.Character(id) is { } hero ? $"{Balance.Class(hero, world.Data).Name}-{hero.Gender}" : "Hearthguard-M");
        exchange.Rest = $"statues/{likeness}.png";
        await SendImage(exchange);
    }

    async Task SendImage(Exchange exchange)
    {
        if (archives.Image(exchange.Rest) is { } file)
            exchange.Bytes(await File.ReadAllBytesAsync(file),
                file.EndsWith(".png", StringComparison.OrdinalIgnoreCase) ? "image/png" : "application/octet-stream");
        else Miss(exchange, "picture");
    }

    void Miss(Exchange exchange, string what)
    {
        world.Log.Once($"There is no {what} {exchange.Rest}.");
        exchange.Fail(HttpStatusCode.NotFound);
    }
}
