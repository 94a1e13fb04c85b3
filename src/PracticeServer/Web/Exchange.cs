using System.Net;
using System.Text;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>A web request and its answer, which is sent when the request has been handled.</summary>
sealed class Exchange
{
    readonly Dictionary<string, string> headers = new(StringComparer.OrdinalIgnoreCase);
    readonly bool isOld;

    /// <param name="head">The request line and the headers.</param>
    /// <exception cref="FormatException">This is not HTTP.</exception>
    public Exchange(string head)
    {
        string[] lines = head.Split("\r\n");
        if (lines[0].Split(' ') is not [var method, ['/', ..] target, "HTTP/1.1" or "HTTP/1.0"]) throw new FormatException("not a request");
        isOld = lines[0].EndsWith("1.0", StringComparison.Ordinal);
        string[] parts = target.Split('?', 2);
        (Method, Path, QueryText) = (method, Uri.UnescapeDataString(parts[0]), parts.ElementAtOrDefault(1) ?? "");
        foreach (string line in lines.Skip(1))
        {
            int colon = line.IndexOf(':');
            if (colon < 1 || !headers.TryAdd(line[..colon], line[(colon + 1)..].Trim())
                && line.StartsWith("Content-Length", StringComparison.OrdinalIgnoreCase))
                throw new FormatException("not a header");
        }
    }

    public string Method { get; }
    public string Path { get; }
    public string QueryText { get; }

    /// <summary>What follows the address of the service in the path.</summary>
    public string Rest { get; set; } = "";

    public string Body { get; set; } = "";
    public IReadOnlyDictionary<string, string> Query => Fields.Read(QueryText);
    public IReadOnlyDictionary<string, string> Form => Fields.Read(Body);
    public string Authorization => Header("Authorization");

    /// <summary>The password that came with it, as with "curl -u :KEY"; empty if there is none.</summary>
    public string Key
    {
        get
        {
            const string Kind = "Basic ";
            byte[] bytes = new byte[Authorization.Length];
            if (!Authorization.StartsWith(Kind, StringComparison.OrdinalIgnoreCase)
                || !Convert.TryFromBase64String(Authorization[Kind.Length..], bytes, out int length)) return "";
            string login = Encoding.UTF8.GetString(bytes, 0, length);
            return login[(login.IndexOf(':') + 1)..];
        }
    }

    /// <summary>Whether it came with the right key.</summary>
    public bool IsOwn { get; set; }

    /// <summary>The length of the body; null if it is not told beforehand.</summary>
    public long? Length => headers.ContainsKey("Transfer-Encoding") ? null
        : Header("Content-Length") is not { Length: > 0 } text ? 0
        : ulong.TryParse(text, out ulong length) ? (long)Math.Min(length, long.MaxValue) : throw new FormatException("not a length");

    /// <summary>Whether a web page from elsewhere may have sent it, out of a browser on this machine.</summary>
    /// <remarks>Such a page is betrayed by its origin, or by the host if it has given its own name the address of this machine.</remarks>
    public bool IsForeign(int port)
    {
        bool IsOwn(string place) => Uri.TryCreate(place, UriKind.Absolute, out var uri) && uri.Scheme == "http" && uri.Port == port
            && uri.Host is "127.0.0.1" or "localhost" or "[::1]";
        return headers.TryGetValue("Host", out string? host) && !IsOwn("http://" + host)
            || headers.TryGetValue("Origin", out string? origin) && !IsOwn(origin);
    }

    public bool IsLast => isOld || Header("Connection").Contains("close", StringComparison.OrdinalIgnoreCase);

    public int Status { get; set; } = 200;
    public string Type { get; private set; } = "text/plain";
    public byte[] Answer { get; private set; } = [];

    public void Json(JToken answer) => Text(answer.ToString(Formatting.None), "application/json");

    public void Text(string answer, string type = "text/plain") => Bytes(Encoding.UTF8.GetBytes(answer), type + "; charset=utf-8");

    public void Bytes(byte[] answer, string type) => (Answer, Type) = (answer, type);

    public void Fail(HttpStatusCode status) => (Status, Answer) = ((int)status, []);

    string Header(string name) => headers.GetValueOrDefault(name, "");
}
