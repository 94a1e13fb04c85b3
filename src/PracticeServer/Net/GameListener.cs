using System.Net.Sockets;

namespace Everglow.PracticeServer;

/// <summary>Accepts game connections until it is disposed.</summary>
sealed class GameListener : IDisposable
{
    const int MostConnections = 1000;

    readonly Socket socket;
    readonly GameWorld world;
    readonly HashSet<GameConnection> connections = [];
    bool ended;

    public GameListener(Socket socket, GameWorld world)
    {
        (this.socket, this.world) = (socket, world);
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
                world.Log.Say($"A connection could not be taken: {e.Message}");
                await Task.Delay(50);
                continue;
            }

            lock (connections)
            {
                if (ended || connections.Count >= MostConnections) { client.Dispose(); continue; }
                var connection = new GameConnection(client, world);
                connections.Add(connection);
                _ = connection.Run().ContinueWith(_ => { lock (connections) connections.Remove(connection); }, TaskScheduler.Default);
            }
        }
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
