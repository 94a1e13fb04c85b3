using System.Net;
using System.Net.Sockets;

namespace Everglow.PracticeServer;

interface IConnection
{
    /// <summary>Whether the client has shown the key.</summary>
    bool IsOwn { get; }

    /// <summary>Serves the client until one side closes the connection.</summary>
    Task Run();

    void Close();
}

/// <summary>Accepts connections until it is disposed, which closes them.</summary>
sealed class Listener : IDisposable
{
    const int MostConnections = 1000, PauseMs = 5;

    readonly Socket socket;
    readonly Log log;
    readonly Func<Socket, IConnection> connect;
    readonly List<IConnection> connections = [], invited = [];       // the oldest first
    bool ended, hasInvited;

    public Listener(Socket socket, Log log, Func<Socket, IConnection> connect)
    {
        (this.socket, this.log, this.connect) = (socket, log, connect);
        _ = Task.Run(Accept);
    }

    async Task Accept()
    {
        while (true)
        {
            Socket client;
            try { client = await socket.AcceptAsync(); }
            catch (Exception e) when (e is SocketException or ObjectDisposedException)
            {
                if (ended) return;
                log.Say($"A connection could not be taken: {e.Message}");
                await Task.Delay(50);
                continue;
            }

            lock (connections)
            {
                if (ended || connections.Count >= MostConnections && !MakeRoom()) client.Dispose();
                else Serve(client, connections);
            }
            // The player is not among them, so his game need not work for everybody who knocks without pause.
            if (hasInvited) await Task.Delay(PauseMs);
        }
    }

    void Serve(Socket client, List<IConnection> among)
    {
        var connection = connect(client);
        among.Add(connection);
        _ = connection.Run().ContinueWith(_ => { lock (connections) among.Remove(connection); }, TaskScheduler.Default);
    }

    /// <summary>Connects this program, and makes room for nobody else by closing that connection.</summary>
    public async Task<Socket> Invite()
    {
        hasInvited = true;
        // Nobody knows this port, and it is gone at once.
        using var door = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        door.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        door.Listen();
        var guest = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        await guest.ConnectAsync(door.LocalEndPoint!);
        while (true)
        {
            var client = await door.AcceptAsync();
            if (!guest.LocalEndPoint!.Equals(client.RemoteEndPoint)) { client.Dispose(); continue; }
            lock (connections)
            {
                if (ended) client.Dispose();
                else Serve(client, invited);
            }
            return guest;
        }
    }

    /// <summary>Closes the connection that has waited longest without the key, so that strangers cannot take all places.</summary>
    bool MakeRoom()
    {
        int oldest = connections.FindIndex(static connection => !connection.IsOwn);
        if (oldest < 0) return false;
        connections[oldest].Close();
        connections.RemoveAt(oldest);
        return true;
    }

    public void Dispose()
    {
        lock (connections)
        {
            ended = true;
            foreach (var connection in connections.Concat(invited)) connection.Close();
        }
        socket.Dispose();
    }
}
