namespace Everglow.Engine.Platform;

public enum HttpOutcome { Ok, Connection, Protocol }

public sealed record HttpReply(HttpOutcome Outcome, int Status, byte[] Body, string? Error);

/// <summary>Web requests that never throw.</summary>
public static class Http
{
    public static Task<HttpReply> Get(string address, float timeout = 20, int maxBytes = 1 << 26, CancellationToken cancel = default) => Task.FromResult(new HttpReply(HttpOutcome.Connection, 0, [], ""));
    public static Task<HttpReply> PostForm(string address, IEnumerable<KeyValuePair<string, string>> fields) => Task.FromResult(new HttpReply(HttpOutcome.Connection, 0, [], ""));
    public static Task<HttpReply> PostJson(string address, string json, string? authorization = null) => Task.FromResult(new HttpReply(HttpOutcome.Connection, 0, [], ""));
}
