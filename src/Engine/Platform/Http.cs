using System.Diagnostics.CodeAnalysis;
using System.Net;
using System.Net.Http.Headers;
using System.Text;
using Everglow.Engine.Core;

namespace Everglow.Engine.Platform;

/// <summary>The result of a request: an answer, no connection, a server to which nothing may be sent, or an HTTP error status.</summary>
public enum HttpOutcome { Ok, Connection, Unsafe, Protocol }

/// <summary>The answer to a request. After an HTTP error, Body holds what the server sent with it.</summary>
public sealed record HttpReply(HttpOutcome Outcome, int Status, byte[] Body, string? Error)
{
    /// <summary>The body as text, without the mark that some web servers put before it.</summary>
    public string Text => Encoding.UTF8.GetString(Body).TrimStart('\uFEFF');

    /// <summary>What to tell a player about a failure, in place of its details.</summary>
    public string? Advice => Outcome switch
    {
        HttpOutcome.Connection => "The server cannot be reached. Please check whether you are online, and try again in a few minutes.",
        HttpOutcome.Protocol => $"The server has a problem (error {Status}). Please try again in a few minutes.",
        _ => Error,
    };
}

/// <summary>Web requests that never throw. Callers may log addresses and headers; forms and bodies must never be logged.</summary>
public static class Http
{
    // A sign-in names every archive of a world, and there may be hundreds of thousands.
    public const int LargestReply = 64 << 20;
    // Posts do not follow redirects: these could send a password to another server.
    static readonly HttpClient Asking = Make(true), Posting = Make(false);

    static HttpClient Make(bool followsRedirects)
    {
        var handler = OwnNetwork.MakeHandler(5);
        (handler.AutomaticDecompression, handler.AllowAutoRedirect) = (DecompressionMethods.All, followsRedirects);
        return new(new ServerKey(handler)) { Timeout = Timeout.InfiniteTimeSpan };
    }

    /// <summary>Whether a text is a complete http or https address. Its host then has only the letters that servers' names have.</summary>
    /// <remarks>A browser would read others in its own way: with wide digits it would find another host than the checked one.</remarks>
    public static bool IsAddress(string text, [NotNullWhen(true)] out Uri? address)
    {
        const int longestHost = 255;
        if (!Uri.TryCreate(text, UriKind.Absolute, out address) || address.Scheme is not ("http" or "https")) return false;
        try
        {
            if (!Ascii.IsValid(address.Host)) address = new UriBuilder(address) { Host = address.IdnHost }.Uri;
        }
        catch (UriFormatException) { return false; }
        return Ascii.IsValid(address.Host) && address.Host.Length <= longestHost;
    }

    public static Task<HttpReply> Get(string address, float timeout = 20, int maxBytes = LargestReply,
        CancellationToken cancel = default) =>
        Send(HttpMethod.Get, address, null, null, timeout, maxBytes, cancel);

    /// <summary>Posts form fields in the given order.</summary>
    public static Task<HttpReply> PostForm(string address, IEnumerable<KeyValuePair<string, string>> fields) =>
        Send(HttpMethod.Post, address, new FormUrlEncodedContent(fields), null, 20, LargestReply, default);

    public static Task<HttpReply> PostJson(string address, string json, string? authorization = null) =>
        Send(HttpMethod.Post, address, new StringContent(json, Encoding.UTF8, "application/json"), authorization, 20,
            LargestReply, default);

    static async Task<HttpReply> Send(HttpMethod method, string address, HttpContent? content, string? authorization, float timeout,
        int maxBytes, CancellationToken cancel)
    {
        if (!IsAddress(address, out var uri))
            return new(HttpOutcome.Connection, 0, [], $"'{address}' is no web address");
        // Posts contain passwords and tokens, which must not be sent unencrypted.
        if (method == HttpMethod.Post && uri.Scheme != "https" && !uri.IsLoopback)
            return new(HttpOutcome.Unsafe, 0, [], $"Nothing is sent to '{uri.Host}', because the way there is not encrypted.");
        using var ends = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        ends.CancelAfter(TimeSpan.FromSeconds(timeout));
        using var request = new HttpRequestMessage(method, uri) { Content = content };
        try
        {
            if (authorization != null) request.Headers.Authorization = AuthenticationHeaderValue.Parse(authorization);
            // Only the caller's continuation runs on the main thread. The first request makes the client, which takes a while.
            using var answer = await Task.Run(() => (method == HttpMethod.Post ? Posting : Asking).SendAsync(request,
                HttpCompletionOption.ResponseHeadersRead, ends.Token), ends.Token).ConfigureAwait(false);
            byte[] body = await Read(answer.Content, maxBytes, ends.Token).ConfigureAwait(false);
            int status = (int)answer.StatusCode;
            return status < 300 ? new(HttpOutcome.Ok, status, body, null)
                : new(HttpOutcome.Protocol, status, body, $"HTTP/1.1 {status} {answer.ReasonPhrase}");
        }
        catch (OperationCanceledException)
        {
            return new(HttpOutcome.Connection, 0, [], cancel.IsCancellationRequested ? "Request aborted" : "Request timeout");
        }
        catch (HttpRequestException error) when (error.HttpRequestError == HttpRequestError.SecureConnectionError)
        {
            Log.Error($"{uri.Host}: {error.GetBaseException().Message}");
            return new(HttpOutcome.Unsafe, 0, [], $"'{uri.Host}' cannot prove that it is the right server. "
                + "Please check the date of this device, or try another network.");
        }
        catch (Exception error) when (error is HttpRequestException or IOException or InvalidOperationException or FormatException)
        {
            return new(HttpOutcome.Connection, 0, [], error.Message);
        }
    }

    static async Task<byte[]> Read(HttpContent content, int most, CancellationToken cancel)
    {
        if (content.Headers.ContentLength > most) throw new IOException($"the answer is longer than {most} bytes");
        using var stream = await content.ReadAsStreamAsync(cancel).ConfigureAwait(false);
        using var all = new MemoryStream();
        byte[] buffer = new byte[16384];
        for (int read; (read = await stream.ReadAsync(buffer, cancel).ConfigureAwait(false)) > 0;)
        {
            if (all.Length + read > most) throw new IOException($"the answer is longer than {most} bytes");
            all.Write(buffer, 0, read);
        }
        return all.ToArray();
    }
}
