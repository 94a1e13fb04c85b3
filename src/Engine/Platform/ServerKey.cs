using System.Text;

namespace Everglow.Engine.Platform;

/// <summary>Adds to each web request the key that its server asks for, like the password in "curl -u :KEY".</summary>
/// <remarks>It must stand in this header: every other one would go along with a redirect, to whomever that leads.</remarks>
public sealed class ServerKey(HttpMessageHandler inner) : DelegatingHandler(inner)
{
    /// <summary>The key for a request to this address, or null; asked on any thread.</summary>
    public static Func<Uri, string?> Of { get; set; } = static _ => null;

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        if (request.Headers.Authorization == null && Of(request.RequestUri!) is { } key)
            request.Headers.Authorization = new("Basic", Convert.ToBase64String(Encoding.UTF8.GetBytes(":" + key)));
        return base.SendAsync(request, cancellationToken);
    }
}
