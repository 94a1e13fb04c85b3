using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Everglow.PracticeServer;

/// <summary>Runs a small world on this machine: web services, archives and the game protocol in one process.</summary>
public sealed class PracticeHost : IDisposable
{
    const string ForServers = "1.3.6.1.5.5.7.3.1";

    readonly GameWorld world;
    readonly Listener game, web;
    readonly X509Certificate2? proof;

    PracticeHost(PracticeOptions options)
    {
        string content = ContentFolder.Find(options.ContentFolder);
        Key = options.Key is { Length: > 0 } chosen ? chosen : RandomNumberGenerator.GetString("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789", 18);
        var log = new Log(options.Log, options.Warning);
        var trouble = new Trouble();
        if (options.Trouble is { } wanted) trouble.Set(wanted);

        // Both ports are open before this returns; clients that connect early wait in the system's queue.
        var webSocket = Bind(options.Port);
        var gameSocket = Bind(options.GamePort);
        Address = new Uri($"http://127.0.0.1:{((IPEndPoint)webSocket.LocalEndPoint!).Port}/game/");
        GamePort = ((IPEndPoint)gameSocket.LocalEndPoint!).Port;

        world = new GameWorld(content, Address, GamePort, Key, trouble, log, options);
        if (options.Trouble is { } start)
            world.Clock.Post(() =>
            {
                foreach (string word in new TroubleAddress(world).Make(start)) log.Warn($"there is no trouble '{word}'");
            });
        proof = options.IsSecure ? MakeCertificate() : null;
        if (proof != null) Certificate = X509CertificateLoader.LoadCertificate(proof.RawData);
        game = new Listener(gameSocket, log, client => new GameConnection(client, world, proof));
        var services = new WebServices(world, new ArchiveStore(content, trouble, world.Clock));
        if (options.Trouble != null) new TroubleAddress(world).Map(services);
        web = new Listener(webSocket, log, client => new WebConnection(client, services));
    }

    /// <summary>The base address: archives are below it, the web API at "api/".</summary>
    public Uri Address { get; }

    /// <summary>The port of the game protocol on this machine.</summary>
    public int GamePort { get; }

    /// <summary>The secret that clients must send with web requests and when they enter the game.</summary>
    public string Key { get; }

    /// <summary>What clients of the game protocol have to trust, without its secret key; null if nothing is encrypted.</summary>
    public X509Certificate2? Certificate { get; }

    public Traffic Traffic => world.Traffic;

    /// <summary>Opens the ports and returns; the world loads in the background, and early requests wait for it.</summary>
    public static PracticeHost Start(PracticeOptions options) => new(options);

    /// <summary>Connects the program that the server runs in. At its ports, others of the machine could stand in the way.</summary>
    /// <returns>Null if the server does not listen at that port.</returns>
    public Task<Socket>? Connect(int port) => port == GamePort ? game.Invite() : port == Address.Port ? web.Invite() : null;

    /// <summary>Why the world is not kept when the server ends, in words for the player. It knows once it has loaded.</summary>
    /// <returns>Null if it is kept; nothing if it was never meant to be.</returns>
    public Task<string?> Loss() => world.Clock.Ask(() => world.Folder != null ? null : string.Join('\n', world.News));

    /// <summary>Advances the world's clock.</summary>
    /// <remarks>After the first call it no longer runs by itself. Everything that is due has happened when this returns.</remarks>
    public void Advance(double milliseconds) => world.Advance(milliseconds);

    /// <summary>Closes all connections, and saves the world if it stays.</summary>
    public void Dispose()
    {
        game.Dispose();
        web.Dispose();
        world.Dispose();
        proof?.Dispose();
    }

    /// <summary>Makes a certificate for this machine.</summary>
    static X509Certificate2 MakeCertificate()
    {
        using var key = RSA.Create(2048);
        var request = new CertificateRequest("CN=Everglow practice world", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        var names = new SubjectAlternativeNameBuilder();
        names.AddIpAddress(IPAddress.Loopback);
        names.AddDnsName("localhost");
        request.CertificateExtensions.Add(names.Build());
        request.CertificateExtensions.Add(new X509EnhancedKeyUsageExtension([new(ForServers)], false));       // macOS asks for it
        using var made = request.CreateSelfSigned(DateTimeOffset.Now.AddDays(-1), DateTimeOffset.Now.AddYears(1));
        // Windows does not prove anything with a key that was made in memory. A loaded one it keeps until the certificate is disposed.
        return X509CertificateLoader.LoadPkcs12(made.Export(X509ContentType.Pkcs12), null);
    }

    static Socket Bind(int port)
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        try
        {
            socket.Bind(new IPEndPoint(IPAddress.Loopback, port));
            socket.Listen(512);
            return socket;
        }
        catch (SocketException e)
        {
            socket.Dispose();
            throw new InvalidOperationException($"The practice server cannot open port {port}: {e.Message}", e);
        }
    }
}
