/*
 * Starts a GET or a form POST through Http and reports its end to one of two callbacks:
 * LoadCompleted, with the text in receivedText, or onError, with the text in Error. Send and
 * SendData do not wait for the reply, so set the callbacks before calling them.
 */
using System.Text;
using Everglow.Engine.Platform;

namespace Everglow.Core.Comm;

/// <summary>One web request at a time; each tells of its end once.</summary>
public sealed class WebCom
{
    public Action<string>? onError;
    public Action<WebCom>? LoadCompleted;
    public string receivedText = "";
    public string? Error;

    /// <summary>Asks for an address.</summary>
    public void Send(string uri) => _ = Finish(uri, Http.Get(uri));

    /// <summary>Posts a form.</summary>
    public void SendData(WebComData wd) => _ = Finish(wd.URI, Http.PostForm(wd.URI, wd.Payload));

    async Task Finish(string uri, Task<HttpReply> request)
    {
        var reply = await request;
        // Both callbacks are taken and cleared before either runs, so none fires twice, and a
        // callback can set new ones and send again.
        var (failed, completed) = (onError, LoadCompleted);
        (onError, LoadCompleted) = (null, null);
        string body = Encoding.UTF8.GetString(reply.Body);
        if (reply.Outcome == HttpOutcome.Ok)
        {
            receivedText = body;
            completed?.Invoke(this);
            return;
        }
        Error = reply.Error ?? "";
        string kind = reply.Outcome == HttpOutcome.Connection ? "ConnectionError" : "ProtocolError";
        Log.Error($"Webrequest error: {uri} [{kind}] HTTP {reply.Status} — {Error}\nResponse body: {body}");
        failed?.Invoke(Error);
    }
}
