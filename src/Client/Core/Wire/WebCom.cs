using Everglow.Engine.Platform;
using Newtonsoft.Json;

namespace Everglow.Core;

/// <summary>One web request. Its end can be awaited or listened to, and always comes in a later frame than its start.</summary>
/// <example><code>
/// var reply = await new WebCom { Answer = typeof(List&lt;GameVar&gt;) }.Send(address);
/// if (reply.Read&lt;List&lt;GameVar&gt;&gt;() is { } variables) Take(variables);
/// else Show(reply.Error ?? "The answer makes no sense.");
/// </code></example>
public sealed class WebCom
{
    /// <summary>Answers longer than this would take too much of a frame to read.</summary>
    const int Long = 20_000;

    string address = "";
    Type? readAs;
    object? read;

    /// <summary>The type that the answer is read as. A long answer is read on another thread before the request ends.</summary>
    public Type? Answer { get; init; }
    public Action<string>? onError;
    public Action<WebCom>? LoadCompleted;
    public string receivedText = "";
    /// <summary>Why there is no answer, in words for the player; null when there is one.</summary>
    public string? Error;
    /// <summary>Whether the answer is still to come.</summary>
    public bool IsRunning { get; private set; }
    /// <summary>How many broken records of the answer were left out.</summary>
    public int LeftOut { get; private set; }

    public Task<WebCom> Send(string uri) => Finish(uri, Http.Get(uri));

    public Task<WebCom> SendData(WebComData wd) => Finish(wd.URI, Http.PostForm(wd.URI, wd.Payload));

    async Task<WebCom> Finish(string uri, Task<HttpReply> request)
    {
        (address, receivedText, Error, readAs) = (uri, "", null, null);
        IsRunning = true;
        // A request can fail at once, before its sender has added its listeners.
        await Task.Yield();
        var reply = await request;
        if (reply.Outcome == HttpOutcome.Ok)
        {
            receivedText = reply.Text;
            if (Answer != null && receivedText.Length > Long) await Task.Run(() => ReadAs(Answer));
        }
        else
        {
            Error = reply.Advice ?? "";
            string kind = reply.Outcome == HttpOutcome.Protocol ? "ProtocolError" : "ConnectionError";
            // Servers may send back what they were sent, passwords included, so the body is not logged.
            Log.Error($"Webrequest error: {uri} [{kind}] HTTP {reply.Status} — {reply.Error} ({reply.Body.Length} bytes)");
        }
        IsRunning = false;
        var (failed, completed) = (onError, LoadCompleted);
        (onError, LoadCompleted) = (null, null);
        try
        {
            if (Error != null) failed?.Invoke(Error);
            else completed?.Invoke(this);
        }
        catch (Exception error) { Log.Error($"the answer of {uri} is not taken: {error}"); }
        return this;
    }

    /// <summary>The answer read as JSON, or null when there is none or it makes no sense, which is then logged.</summary>
    public T? Read<T>() where T : class
    {
        if (Error != null) return null;
        if (readAs != typeof(T)) ReadAs(typeof(T));
        return (T?)read;
    }

    void ReadAs(Type type)
    {
        (readAs, read) = (type, null);
        try
        {
            read = Wire.ReadAny(receivedText, type);
            if (read == null) Log.Error($"the answer of {address} is empty");
        }
        // The exception's text may quote the answer, which stays out of the log.
        catch (Exception error)
        {
            Log.Error($"the answer of {address} cannot be read ({(error as JsonReaderException)?.Path ?? error.GetType().Name})");
        }
        LeftOut = RecordLists.LeftOut;
    }
}
