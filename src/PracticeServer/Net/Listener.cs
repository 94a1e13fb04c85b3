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
    const int MostConnections = 1000;

    readonly Socket socket;
    readonly Log log;
    readonly Func<Socket, IConnection> connect;
    readonly List<IConnection> connections = [];       // the oldest first
    bool ended;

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
                if (ended || connections.Count >= MostConnections && !MakeRoom()) { client.Dispose(); continue; }
                var connection = connect(client);
                connections.Add(connection);
                _ = connection.Run().ContinueWith(_ => { lock (connections) connections.Remove(connection); }, TaskScheduler.Default);
            }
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
            foreach (var connection in connections) connection.Close();
        }
        socket.Dispose();
    }
}
