using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Everglow.Engine.Platform;

namespace Everglow.Core;

/// <summary>The one connection to the game server.</summary>
[RunOrder(-300)]
public sealed class Tellum : Singleton<Tellum>
{
    const float PrefSendIntervalSec = 0.55f;       // the server drops faster changes
    const int ReadBufferSize = 16384, ConnectTimeoutMs = 1000, SecureConnectTimeoutMs = 4000;
    const double FrameTimeMs = 15;                 // time for messages in one frame; the rest waits for the next
    const int MostWaiting = 16 << 20;              // bytes that messages take; then the server has to wait too
    const int LeastSize = 1024;                    // what even the shortest message counts, because it costs time as well

    /// <summary>Raised with the outcome of every <see cref="connect"/>.</summary>
    public static Signal<string> Connected { get; } = new();
    /// <summary>Raised with the reason whenever the connection is lost.</summary>
    public static Signal<string> Disconnected { get; } = new();
    public static Signal<string> RawRequestSent { get; } = new();
    public static Signal<string> RawResponseReceived { get; } = new();
    public static bool IsLogEnabled { get; set; } = true;

    readonly Queue<(Response Message, int Size)> inputQ = new();
    readonly Lock lockInputQ = new();
    readonly Queue<TellumEvent> eventQ = new();

    readonly Dictionary<string, bool> pendingPrefs = [];
    readonly List<string> pendingPrefOrder = [];
    readonly Lock prefLock = new(), portraitLock = new(), machineInteractLock = new();
    readonly Queue<(int QuestID, string Machine)> pendingMachineInteractions = new();
    int? pendingPortrait;
    float nextPrefSendTime, nextPortraitSendTime, nextMachineInteractSendTime;

    int waiting, received;
    Socket? socket;
    SendLine? outgoing;

    public int ID { get; private set; }
    public string? IP { get; private set; }
    public bool HasSocket => socket != null;
    /// <summary>Changes whenever anything comes from the server.</summary>
    public int Received => Volatile.Read(ref received);
    /// <summary>Why the last server was too unsafe to connect to, in words for the player.</summary>
    public string? Refusal { get; private set; }

    readonly record struct TellumEvent(Action<string> callback, string Message)
    {
        public void Fire() => callback(Message);
    }

    // The subscribers are looked up when the event fires, so clearing them also silences events that still wait.
    static void callConnectDelegate(string message) => Connected.Raise(message);
    static void DisconnectCallback(string reason) => Disconnected.Raise(reason);

    /// <summary>Removes all listeners of the connection.</summary>
    static Tellum() => Visit.AtEnd(ClearStaticEvents);

    public static void ClearStaticEvents()
    {
        Connected.Clear();
        Disconnected.Clear();
    }

    protected override void OnStart()
    {
        if (Main.Instance is { } main) IsLogEnabled = main.ShowTellumLog;
        ResponseTypes.Generate();
    }

    protected override void OnDestroyed()
    {
        close();
        base.OnDestroyed();
    }

    /// <summary>Opens the connection.</summary>
    /// <remarks>Blocks up to a second for each address tried; the outcome comes through <see cref="Connected"/>.</remarks>
    public void connect(string ipAddr, int port, int serverid)
    {
        if (socket is { Connected: true })
        {
            Queue(callConnectDelegate, "Failure: Socket had already been connected.");
            return;
        }
        Log.Info("CS Tellum Init");
        (ID, IP, Refusal) = (serverid, ipAddr, null);
        Complaints.Begin();
        IPAddress[] addresses;
        try { addresses = Dns.GetHostAddresses(ipAddr); }
        catch (Exception error) when (error is SocketException or ArgumentException)       // such as a name that is far too long
        {
            Log.Error($"{ipAddr}: {error.Message}");
            Queue(callConnectDelegate, "Failure: Hostname could not be resolved.");
            return;
        }
        if (addresses.Length == 0)
        {
            Log.Error("Could not resolve server DNS name: AddressList Length zero");
            Queue(callConnectDelegate, "Failure: Hostname could not be resolved.");
            return;
        }
        foreach (var address in addresses)
            if (TryConnect(ipAddr, address, port)) return;
        Log.Error("Error: Could not connect to resolved address.");
        Queue(callConnectDelegate, "Failure: Could not connect to the server.");
    }

    bool TryConnect(string host, IPAddress address, int port)
    {
        string place = $"{address.AddressFamily} {address}:{port}";
        Log.Info($"Resolved address: {place}");
        bool isUsable = address.AddressFamily == AddressFamily.InterNetworkV6 ? Socket.OSSupportsIPv6
            : address.AddressFamily == AddressFamily.InterNetwork && Socket.OSSupportsIPv4;
        if (!isUsable) return false;
        if (OwnNetwork.Contains(address) && !IsServerAtHome())
        {
            Log.Error($"{place} lies in the player's own network");
            return false;
        }
        Log.Info($"Connecting to: {place}");
        Socket attempt;
        Stream line;
        try
        {
            using var timeout = new CancellationTokenSource(SecureLine.IsWanted ? SecureConnectTimeoutMs : ConnectTimeoutMs);
            // The task must not need this thread, which waits for it.
            (attempt, line) = Task.Run(() => Open(host, address, port, timeout.Token)).GetAwaiter().GetResult();
        }
        catch (Exception error)
        {
            string text = error is OperationCanceledException ? "Connection timed out." : error.Message;
            if (error is UnsafeServerException) Refusal = text;
            Log.Error($"{place}: {text}");
            Queue(callConnectDelegate, text);
            return false;
        }
        Log.Info("CONNECTED SUCCESS");
        KeepAlive.Begin(attempt);
        socket = attempt;
        outgoing = new(line, error =>
        {
            // After the player has left, errors of the old socket mean no loss of the connection.
            if (attempt != socket) return;
            Log.Error($"a message could not be sent: {error.Message}");
            Queue(DisconnectCallback, "Connection to the server lost!");
        });
        _ = Task.Run(() => Receive(attempt, line));
        Queue(callConnectDelegate, "Success");
        return true;
    }

    /// <summary>Whether the server that the game was started with lies in the player's own network, and may know others there.</summary>
    static bool IsServerAtHome()
    {
        if (!Uri.TryCreate(Main.WebApiURL, UriKind.Absolute, out var server) || OwnNetwork.IsOutside(server)) return false;
        try { return Array.Exists(Dns.GetHostAddresses(server.IdnHost), OwnNetwork.Contains); }
        catch (SocketException) { return false; }
    }

    static async Task<(Socket, Stream)> Open(string host, IPAddress address, int port, CancellationToken cancel)
    {
        var socket = await OwnNetwork.Reach([address], port, cancel).ConfigureAwait(false);
        try
        {
            var line = new NetworkStream(socket);
            return (socket, SecureLine.IsWanted ? await SecureLine.Open(line, host, cancel).ConfigureAwait(false) : line);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    async Task Receive(Socket from, Stream line)
    {
        const int PauseMs = 5;
        using var open = line;
        byte[] buffer = new byte[ReadBufferSize];
        var cutter = new MessageCutter(WrapAndQueueResponse);
        while (true)
        {
            while (Volatile.Read(ref waiting) > MostWaiting && from == socket) await Task.Delay(PauseMs).ConfigureAwait(false);
            int read = 0;
            try { read = await line.ReadAsync(buffer).ConfigureAwait(false); }
            catch (Exception error)
            {
                if (from != socket) return;
                if (error is IOException)
                {
                    if (error.InnerException is SocketException { SocketErrorCode: not SocketError.ConnectionReset } lost)
                        Log.Error($"Socket ErrorCode:{lost.ErrorCode}");
                    Log.Error(error.GetBaseException().Message);
                    Queue(DisconnectCallback, "Connection to the server lost!");
                }
                else Log.Error(error.ToString());
            }
            if (from != socket) return;
            if (read < 1)
            {
                Log.Info("0 bytes received!");
                close();
                Queue(DisconnectCallback, "Connection closed by server!");
                return;
            }
            Interlocked.Increment(ref received);
            cutter.Add(buffer.AsSpan(0, read));
        }
    }

    void WrapAndQueueResponse(ReadOnlySpan<byte> message)
    {
        if (message.IsEmpty) return;
        try
        {
            if (IsLogEnabled || RawResponseReceived.IsHeard)
            {
                string text = Wire.Decode(message);
                if (IsLogEnabled) Log.Info($"<color=#00FF7F>Tellum << {text}</color>");
                RawResponseReceived.Raise(text);
            }
            string cmd = Wire.CommandOf(message);
            if (ResponseTypes.Get(cmd) is not { } type)
            {
                Complaints.Tell(">>> WARNING >>> No Response Class defined for : " + cmd, false);
                return;
            }
            // A short message can hold thousands of empty records, so what counts is the memory that it has taken.
            long before = GC.GetAllocatedBytesForCurrentThread();
            if (Wire.Read(message, type) is not { } response) return;
            int size = (int)Math.Max(GC.GetAllocatedBytesForCurrentThread() - before, LeastSize);
            lock (lockInputQ)
            {
                inputQ.Enqueue((response, size));
                waiting += size;
            }
        }
        catch (Exception error) { Complaints.Tell($"a message from the server is dropped: {error.Message}"); }
    }

    /// <summary>Sends a request; without a connection it is dropped.</summary>
    public void sendRequest(Request? r)
    {
        if (r?.Cmd == null) return;
        string json = Wire.Write(r);
        if (IsLogEnabled || RawRequestSent.IsHeard)
        {
            string seen = Wire.Masked(r, json);
            if (IsLogEnabled) Log.Info($"<color=#00BFFF>Tellum >> {seen}</color>");
            RawRequestSent.Raise(seen);
        }
        if (socket is not { Connected: true } || outgoing == null) return;
        byte[] bytes = new byte[Encoding.UTF8.GetByteCount(json) + 1];
        Encoding.UTF8.GetBytes(json, bytes);
        outgoing.Send(bytes);
    }

    /// <summary>Closes the connection and raises <see cref="Disconnected"/>.</summary>
    public void Disconnect(string reason = "Disconnect")
    {
        close();
        Queue(DisconnectCallback, reason);
    }

    public void close()
    {
        Log.Info("Closing Socket");
        if (Interlocked.Exchange(ref socket, null) is not { } old) return;
        try
        {
            if (old.Connected) old.Shutdown(SocketShutdown.Both);
        }
        catch (SocketException error) { Log.Info($"{error.Message}"); }
        old.Dispose();
    }

    void Queue(Action<string> callback, string message)
    {
        lock (eventQ) eventQ.Enqueue(new(callback, message));
    }

    public void queuePrefSave(string name, bool value)
    {
        lock (prefLock)
        {
            pendingPrefs[name] = value;
            pendingPrefOrder.Remove(name);
            pendingPrefOrder.Add(name);
        }
    }

    public void queuePortraitSave(int frameId)
    {
        lock (portraitLock) pendingPortrait = frameId;
    }

    public void queueMachineInteraction(int questID, string machineName)
    {
        lock (machineInteractLock) pendingMachineInteractions.Enqueue((questID, machineName));
    }

    protected override void OnUpdate()
    {
        float now = Clock.Unscaled;
        if (now >= nextPrefSendTime && TakePref() is { } pref)
        {
            sendRequest(new RequestSavePrefs(pref.Name, pref.Value));
            nextPrefSendTime = now + PrefSendIntervalSec;
        }
        if (now >= nextPortraitSendTime && TakePortrait() is { } frame)
        {
            sendRequest(new RequestSavePortrait(frame));
            nextPortraitSendTime = now + PrefSendIntervalSec;
        }
        if (now >= nextMachineInteractSendTime && TakeMachine() is { } machine)
        {
            sendRequest(new RequestMachineInteraction(machine.QuestID, machine.Machine));
            nextMachineInteractSendTime = now + PrefSendIntervalSec;
        }
        FireEvents();
        RunResponses();
        PendingRequests.GiveUpOld();
    }

    (string Name, bool Value)? TakePref()
    {
        lock (prefLock)
        {
            if (pendingPrefOrder.Count == 0) return null;
            string name = pendingPrefOrder[0];
            pendingPrefOrder.RemoveAt(0);
            pendingPrefs.Remove(name, out bool value);
            return (name, value);
        }
    }

    int? TakePortrait()
    {
        lock (portraitLock)
        {
            int? taken = pendingPortrait;
            pendingPortrait = null;
            return taken;
        }
    }

    (int QuestID, string Machine)? TakeMachine()
    {
        lock (machineInteractLock) return pendingMachineInteractions.TryDequeue(out var oldest) ? oldest : null;
    }

    void FireEvents()
    {
        lock (eventQ)
            while (eventQ.TryDequeue(out var next)) next.Fire();
    }

    /// <summary>Megabytes of the whole game, of which archives may fill a part.</summary>
    const int MostMemory = 1100;

    void RunResponses()
    {
        long start = Stopwatch.GetTimestamp();
        do
        {
            Response next;
            lock (lockInputQ)
            {
                if (!inputQ.TryDequeue(out var oldest)) break;
                next = oldest.Message;
                waiting -= oldest.Size;
            }
            try { next.Execute(); }
            catch (Exception error) { Log.Error($"'{next.Cmd}' failed: {error}"); }
            PendingRequests.Answer(next);
        } while (Stopwatch.GetElapsedTime(start).TotalMilliseconds < FrameTimeMs);
        if (UsedMemory.Exceeds(MostMemory)) Disconnect("The server has sent more than the game can hold.");
    }

    /// <summary>Sends messages one after the other, so that two never mix.</summary>
    sealed class SendLine(Stream line, Action<Exception> onLost)
    {
        const int MostWaiting = 10_000;
        readonly Queue<byte[]> waiting = new();
        bool isSending;

        public void Send(byte[] message)
        {
            lock (waiting)
            {
                if (waiting.Count >= MostWaiting) return;          // the server has stopped reading long ago
                waiting.Enqueue(message);
                if (isSending) return;
                isSending = true;
            }
            _ = Task.Run(SendAll);
        }

        async Task SendAll()
        {
            while (true)
            {
                byte[]? next;
                lock (waiting)
                    if (!waiting.TryDequeue(out next))
                    {
                        isSending = false;
                        return;
                    }
                try { await line.WriteAsync(next).ConfigureAwait(false); }
                catch (ObjectDisposedException) { return; }
                catch (IOException error)
                {
                    onLost(error);
                    return;
                }
            }
        }
    }
}
