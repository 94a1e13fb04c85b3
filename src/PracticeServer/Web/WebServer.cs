using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;

namespace Everglow.PracticeServer;

/// <summary>The web API, the account service, the archives and the trouble address on one port.</summary>
sealed class WebServer : IDisposable
{
    readonly Task<WebApplication> running;
    readonly GameWorld world;
    readonly ArchiveStore archives;

    public WebServer(Socket socket, GameWorld world, ArchiveStore archives)
    {
        (this.world, this.archives) = (world, archives);
        running = Task.Run(() => Start(socket));
    }

    async Task<WebApplication> Start(Socket socket)
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        builder.Services.AddSingleton<IHostLifetime, Guest>();
        builder.Services.Configure<SocketTransportOptions>(o => o.CreateBoundListenSocket = _ => socket);
        builder.WebHost.ConfigureKestrel(kestrel =>
        {
            kestrel.Listen((IPEndPoint)socket.LocalEndPoint!);
            kestrel.Limits.MaxRequestBodySize = 4 << 20;
            kestrel.AddServerHeader = false;
        });
        var app = builder.Build();

        app.Use(async (context, next) =>
        {
            if (world.Trouble.Delay > 0 && !context.Request.Path.Value!.Contains("/practice/")) await world.Clock.Wait(world.Trouble.Delay);
            try { await next(context); }
            catch (Exception e) when (!context.RequestAborted.IsCancellationRequested)
            {
                world.Log.Say($"{context.Request.Path} failed: {e.Message}");
                if (!context.Response.HasStarted) context.Response.StatusCode = e is BadHttpRequestException bad ? bad.StatusCode : 500;
            }
        });

        new WebApi(world).Map(app);
        new AccountService(world).Map(app);
        new TroubleAddress(world).Map(app);
        app.MapGet("/game/assetbundles/android/{**name}", (RequestDelegate)SendArchive);
        app.MapGet("/game/images/{**name}", (RequestDelegate)SendImage);
        await app.StartAsync();
        return app;
    }

    /// <summary>Prevents ASP.NET from handling Ctrl+C and similar signals, which belong to the program that hosts the server.</summary>
    sealed class Guest : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancel) => Task.CompletedTask;
        public Task StopAsync(CancellationToken cancel) => Task.CompletedTask;
    }

    async Task SendArchive(HttpContext context)
    {
        var name = (string)context.Request.RouteValues["name"]!;
        if (await archives.Get(name) is not { } zip)
        {
            world.Log.Once($"There is no archive {name}.");
            context.Response.StatusCode = 404;
            return;
        }
        context.Response.ContentType = "application/zip";
        context.Response.ContentLength = zip.Length;
        await context.Response.Body.WriteAsync(zip);
    }

    async Task SendImage(HttpContext context)
    {
        var name = (string)context.Request.RouteValues["name"]!;
        if (archives.Image(name) is not { } file)
        {
            world.Log.Once($"There is no picture {name}.");
            context.Response.StatusCode = 404;
            return;
        }
        context.Response.ContentType = file.EndsWith(".png", StringComparison.OrdinalIgnoreCase) ? "image/png" : "application/octet-stream";
        await context.Response.SendFileAsync(file);
    }

    public void Dispose()
    {
        try
        {
            var app = running.GetAwaiter().GetResult();
            using var soon = new CancellationTokenSource(200);
            app.StopAsync(soon.Token).GetAwaiter().GetResult();
            app.DisposeAsync().AsTask().GetAwaiter().GetResult();
        }
        catch (Exception e) { world.Log.Say($"The web services did not end well: {e.Message}"); }
    }
}
