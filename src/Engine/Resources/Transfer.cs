using Everglow.Engine.Platform;

namespace Everglow.Engine.Resources;

/// <summary>One download, shared by all callers that request the same file, and kept in the cache.</summary>
sealed class Transfer
{
    const long MostBytes = 256 << 20;
    static readonly Dictionary<string, Transfer> Running = [];
    static readonly HttpClient Client = new(new ServerKey(OwnNetwork.MakeHandler(15))) { Timeout = Timeout.InfiniteTimeSpan };

    /// <summary>How long a server may send nothing before the request is repeated; doubled each time.</summary>
    internal static TimeSpan Patience { get; set; } = TimeSpan.FromSeconds(10);

    readonly CancellationTokenSource cancel = new();
    readonly string place;
    int waiting;
    long end;

    Transfer(string place) => this.place = place;

    /// <summary>The file, once it is there; or fails with the error.</summary>
    public Task<MemoryStream> Arrival { get; private set; } = null!;
    /// <summary>The downloaded share, from 0 to 1.</summary>
    public float Progress { get; private set; }

    /// <summary>Starts the download, or joins one that is already running.</summary>
    public static Transfer Join(Uri address, string place, float timeout)
    {
        lock (Running)
        {
            if (!Running.TryGetValue(place, out var transfer))
            {
                Running[place] = transfer = new(place);
                transfer.Arrival = Task.Run(() => transfer.Load(address));
            }
            transfer.waiting++;
            transfer.Allow(timeout);
            return transfer;
        }
    }

    /// <summary>The caller with the longest timeout decides when to give up.</summary>
    void Allow(float timeout)
    {
        long asked = Environment.TickCount64 + (long)(timeout * 1000);
        if (asked <= end) return;
        end = asked;
        cancel.CancelAfter(TimeSpan.FromSeconds(timeout));
    }

    /// <summary>Called when a caller is done or has cancelled; without callers the download stops.</summary>
    public void Leave()
    {
        lock (Running)
        {
            if (--waiting > 0) return;
            Forget();
            cancel.Cancel();
        }
    }

    void Forget()
    {
        if (Running.GetValueOrDefault(place) == this) Running.Remove(place);
    }

    async Task<MemoryStream> Load(Uri address)
    {
        try
        {
            var file = new MemoryStream();
            for (var patience = Patience; !await Ask(address, file, patience); patience *= 2)
            {
                Progress = 0;
                file.SetLength(0);
            }
            Archives.Keep(place, file);
            return file;
        }
        catch (OperationCanceledException) when (waiting > 0) { throw new IOException("the server took too long"); }
        finally
        {
            lock (Running) Forget();
        }
    }

    /// <summary>False when the server stops sending: a broken connection may stay open long after the server has recovered.</summary>
    async Task<bool> Ask(Uri address, MemoryStream file, TimeSpan patience)
    {
        using var silence = CancellationTokenSource.CreateLinkedTokenSource(cancel.Token);
        silence.CancelAfter(patience);
        try
        {
            using var reply = await Client.GetAsync(address, HttpCompletionOption.ResponseHeadersRead, silence.Token);
            if (!reply.IsSuccessStatusCode) throw new IOException($"the server answered {(int)reply.StatusCode} {reply.ReasonPhrase}");
            await Copy(reply.Content, file, silence, patience);
            return true;
        }
        catch (OperationCanceledException) when (!cancel.IsCancellationRequested) { return false; }
    }

    async Task Copy(HttpContent content, MemoryStream file, CancellationTokenSource silence, TimeSpan patience)
    {
        if (content.Headers.ContentLength > MostBytes) throw TooLarge();
        long length = content.Headers.ContentLength ?? 0, received = 0;
        await using var stream = await content.ReadAsStreamAsync(silence.Token);
        byte[] buffer = new byte[1 << 14];
        for (int read; (read = await stream.ReadAsync(buffer, silence.Token)) > 0;)
        {
            silence.CancelAfter(patience);
            received += read;
            if (received > MostBytes) throw TooLarge();
            file.Write(buffer, 0, read);
            Progress = length > 0 ? (float)received / length : received / (received + 1e6f);
        }
    }

    static IOException TooLarge() => new($"it is larger than {MostBytes >> 20} MB");
}
