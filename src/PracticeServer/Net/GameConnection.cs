using System.Buffers;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Authentication;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using System.Threading.Channels;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>The connection of one client: JSON messages, each terminated by a zero byte.</summary>
/// <param name="certificate">Proves to the client who this is, and encrypts the connection; null leaves it readable.</param>
sealed class GameConnection(Socket socket, GameWorld world, X509Certificate2? certificate) : IConnection
{
    const int LongestMessage = 4 << 20, LongestOfStrangers = 16 << 10, MostUnsent = 64 << 20, MostWaiting = 2000;
    const int HandshakeMs = 5000, FarewellMs = 20_000;

    readonly Channel<(byte[] Bytes, long Due)> outgoing = Channel.CreateUnbounded<(byte[], long)>(new() { SingleReader = true });
    Stream line = Stream.Null;
    long unsent;
    int waiting;

    /// <summary>The player who signed in over this connection; only used on the world's thread.</summary>
    public Hero? Hero { get; set; }

    public bool IsOwn { get; private set; }

    public async Task Run()
    {
        socket.NoDelay = true;
        var writing = Task.CompletedTask;
        try
        {
            line = new NetworkStream(socket);
            if (certificate != null) await Encrypt(certificate);
            var reading = Read();
            writing = Write(reading);
            await reading;
        }
        catch (AuthenticationException) { world.Log.Once("A client without encryption was refused."); }
        catch (Exception e) when (e is SocketException or ObjectDisposedException or IOException or OperationCanceledException) { }
        finally
        {
            outgoing.Writer.TryComplete();
            Close();
            await writing;
            await line.DisposeAsync();
            world.Clock.Post(() => world.Lost(this));
        }
    }

    async Task Encrypt(X509Certificate2 proof)
    {
        using var patience = new CancellationTokenSource(HandshakeMs);
        var secure = new SslStream(line);
        line = secure;
        await secure.AuthenticateAsServerAsync(new SslServerAuthenticationOptions { ServerCertificate = proof }, patience.Token);
    }

    /// <summary>Sends bytes that already end with the zero byte.</summary>
    public void Send(byte[] bytes)
    {
        if (Interlocked.Add(ref unsent, bytes.Length) > MostUnsent) { Close(); return; }
        int delay = world.Trouble.Delay;
        if (delay == 0) world.Traffic.Tell();
        else world.Clock.After(delay, world.Traffic.Tell);
        outgoing.Writer.TryWrite((bytes, world.Clock.Time + delay));
    }

    public void Send(JObject message)
    {
        const int LateByMs = 6000;
        string cmd = (string?)message["Cmd"] ?? "";
        if (cmd == world.Trouble.Lose) return;
        byte[] bytes = Pack(world.Trouble.Change(cmd, message));
        if (cmd == world.Trouble.Late) world.Clock.After(LateByMs, () => Send(bytes));
        else Send(bytes);
        if (cmd == world.Trouble.Twice) Send(bytes);
    }

    /// <summary>Sends what is queued, then closes the connection.</summary>
    public void Finish() => outgoing.Writer.TryComplete();

    public void Close()
    {
        try { socket.Shutdown(SocketShutdown.Both); } catch (Exception e) when (e is SocketException or ObjectDisposedException) { }
        socket.Dispose();
    }

    /// <summary>Aborts the connection, so that the client gets a reset.</summary>
    public void Reset()
    {
        try { socket.LingerState = new LingerOption(true, 0); }
        catch (Exception e) when (e is SocketException or ObjectDisposedException) { }
        socket.Close(0);
    }

    public static byte[] Pack(JObject message) => Encoding.UTF8.GetBytes(message.ToString(Formatting.None) + '\0');

    async Task Read()
    {
        byte[] buffer = new byte[16384];
        var message = new ArrayBufferWriter<byte>();
        while (true)
        {
            int count = await line.ReadAsync(buffer);
            if (count == 0) return;
            for (int from = 0; from < count;)
            {
                int end = Array.IndexOf(buffer, (byte)0, from, count - from);
                message.Write(buffer.AsSpan(from, (end < 0 ? count : end) - from));
                if (message.WrittenCount > (IsOwn ? LongestMessage : LongestOfStrangers))
                {
                    world.Log.Say("A client sent a message that is too long, and was disconnected.");
                    return;
                }
                if (end < 0) break;
                await Take(message.WrittenSpan.ToArray());
                world.Clock.Post(world.Traffic.Hear);          // once the request is carried out
                message.ResetWrittenCount();
                from = end + 1;
            }
        }
    }

    async ValueTask Take(byte[] bytes)
    {
        if (world.Trouble.Silent || Request.Read(bytes) is not { } request)
        {
            if (!world.Trouble.Silent) world.Log.Once("A client sent something that is no request; it was skipped.");
            return;
        }
        IsOwn |= request.Cmd == "Login" && world.IsKey(request.Text(0));
        if (!IsOwn)
        {
            Send(Pack(GameWorld.Refusal(GameWorld.OtherKey)));
            Finish();
            return;
        }
        while (Volatile.Read(ref waiting) > MostWaiting) await Task.Delay(5);
        Interlocked.Increment(ref waiting);
        world.Clock.Post(() =>
        {
            Interlocked.Decrement(ref waiting);
            world.Take(this, request);
        });
    }

    async Task Write(Task reading)
    {
        try
        {
            await foreach (var (bytes, due) in outgoing.Reader.ReadAllAsync())
            {
                await world.Clock.Wait(due - world.Clock.Time);
                await SendAll(bytes);
                Interlocked.Add(ref unsent, -bytes.Length);
            }
            socket.Shutdown(SocketShutdown.Send);

            // A slow client still reads, and would lose the rest if it said anything to a closed connection.
            await Task.WhenAny(reading, Task.Delay(FarewellMs));
            Close();
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException or IOException)
        {
            outgoing.Writer.TryComplete();
        }
    }

    async ValueTask SendAll(byte[] bytes)
    {
        for (int from = 0; from < bytes.Length;)
        {
            int length = bytes.Length - from;
            if (world.Trouble.Split && length > 1)
            {
                length = Random.Shared.Next(1, Math.Min(length, 1 + bytes.Length / 6) + 1);
                await Task.Yield();
            }
            await line.WriteAsync(bytes.AsMemory(from, length));
            from += length;
        }
    }
}
