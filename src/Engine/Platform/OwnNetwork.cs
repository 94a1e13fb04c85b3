using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Everglow.Engine.Platform;

/// <summary>The player's machine and those beside it. Whoever tells the game a web address must not reach them through it.</summary>
public static class OwnNetwork
{
    static readonly ConcurrentDictionary<(string, int), bool> Proxies = new();
    static readonly ConcurrentDictionary<string, bool> Outside = new();

    /// <summary>Whether the player has chosen the server of this name and port. Only such a server may lie in his own network.</summary>
    public static Func<string, int, bool> IsChosen { get; set; } = static (_, _) => false;

    /// <summary>Connects to a server inside this program, which may listen at the port; null if it does not.</summary>
    public static Func<int, Task<Socket>?> Inside { get; set; } = static _ => null;

    public static bool Contains(IPAddress address)
    {
        if (address.IsIPv4MappedToIPv6 || Ranges.Translated.Contains(address)) address = new(address.GetAddressBytes().AsSpan(12));
        return Array.Exists(Ranges.Reserved, network => network.Contains(address));
    }

    /// <summary>Whether a name has led outside of it, or to a proxy, whatever other addresses it has.</summary>
    public static bool IsOutside(Uri server) => server.HostNameType == UriHostNameType.Dns && Outside.ContainsKey(server.IdnHost);

    /// <summary>Whether a page lies there, as far as its address tells. A browser also reads one with a dot at its end.</summary>
    public static bool Has(Uri page)
    {
        string host = page.IdnHost.TrimEnd('.');
        return !IsChosen(page.IdnHost, page.Port) && (host == "localhost" || host.EndsWith(".localhost", StringComparison.Ordinal)
            || IPAddress.TryParse(host, out var address) && Contains(address));
    }

    /// <summary>Whether a page lies there, also by the meaning of its name. Names that nobody knows are left to the browser.</summary>
    internal static async Task<bool> Leads(Uri page)
    {
        if (IsChosen(page.IdnHost, page.Port)) return false;
        try { return Array.Exists(await Dns.GetHostAddressesAsync(page.IdnHost), Contains); }
        catch (SocketException) { return false; }
    }

    /// <summary>What connects all web requests, redirected ones too.</summary>
    internal static SocketsHttpHandler MakeHandler(float patience) =>
        new() { ConnectTimeout = TimeSpan.FromSeconds(patience), ConnectCallback = Connect, Proxy = new ChosenProxy() };

    static async ValueTask<Stream> Connect(SocketsHttpConnectionContext context, CancellationToken cancel)
    {
        var (host, port) = (context.DnsEndPoint.Host.Trim('[', ']'), context.DnsEndPoint.Port);
        var addresses = await Dns.GetHostAddressesAsync(host, cancel).ConfigureAwait(false);
        if (!IsChosen(host, port) && !Proxies.ContainsKey((host, port)))
        {
            addresses = Array.FindAll(addresses, static address => !Contains(address));
            if (addresses.Length == 0) throw new IOException($"'{host}' lies in the player's own network");
        }
        var socket = await Reach(addresses, port, cancel).ConfigureAwait(false);
        if (socket.RemoteEndPoint is IPEndPoint reached && !Contains(reached.Address)) Outside[host] = true;
        return new NetworkStream(socket, true);
    }

    /// <summary>Connects to the first of these addresses that answers.</summary>
    /// <remarks>At the port of a server inside this program, others of the machine could stand in the way.</remarks>
    public static async Task<Socket> Reach(IPAddress[] addresses, int port, CancellationToken cancel)
    {
        if (Array.Exists(addresses, IPAddress.IsLoopback) && Inside(port) is { } own)
            return await own.WaitAsync(cancel).ConfigureAwait(false);
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await socket.ConnectAsync(addresses, port, cancel).ConfigureAwait(false);
            return socket;
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    /// <summary>The system's proxy, for chosen servers. Others are asked directly, because nobody sees where a proxy connects to.</summary>
    sealed class ChosenProxy : IWebProxy
    {
        public ICredentials? Credentials { get => HttpClient.DefaultProxy.Credentials; set => HttpClient.DefaultProxy.Credentials = value; }

        // A proxy would look for a server of this machine on its own, and read the passwords for it.
        public bool IsBypassed(Uri server) =>
            server.IsLoopback || !IsChosen(server.IdnHost, server.Port) || HttpClient.DefaultProxy.IsBypassed(server);

        public Uri? GetProxy(Uri server)
        {
            if (IsBypassed(server) || HttpClient.DefaultProxy.GetProxy(server) is not { } proxy) return null;
            Proxies[(proxy.IdnHost, proxy.Port)] = Outside[server.IdnHost] = true;
            return proxy;
        }
    }

    /// <summary>Apart from the rest, because reading them takes time that the start of the game need not wait for.</summary>
    static class Ranges
    {
        /// <summary>
        /// No server on the internet has one of these. Of IPv6 only 2000::/3 is in use, and some of it leads back to IPv4.
        /// </summary>
        internal static readonly IPNetwork[] Reserved = [.. ("0.0.0.0/8 10.0.0.0/8 100.64.0.0/10 127.0.0.0/8 169.254.0.0/16 172.16.0.0/12 "
            + "192.0.0.0/24 192.168.0.0/16 198.18.0.0/15 224.0.0.0/3 "
            + "::/3 4000::/2 8000::/1 2001::/32 2002::/16").Split(' ').Select(IPNetwork.Parse)];
        /// <summary>Where networks without IPv4 show the servers that have nothing else.</summary>
        internal static readonly IPNetwork Translated = IPNetwork.Parse("64:ff9b::/96");
    }
}
