using System.Net.Security;
using System.Security.Authentication;
using System.Security.Cryptography.X509Certificates;

namespace Everglow.Core;

/// <summary>Encrypts the connection to the game server with TLS; the messages inside stay the same.</summary>
public static class SecureLine
{
    /// <summary>Whether servers have to encrypt. One that cannot is refused.</summary>
    public static bool IsWanted { get; set; }

    /// <summary>The only certificate to trust. Without it the system decides.</summary>
    public static X509Certificate2? OnlyTrusted { get; set; }

    /// <summary>Agrees on the encryption, and checks that the server's certificate is valid for this host.</summary>
    /// <exception cref="UnsafeServerException">The server does not encrypt, or is not the right one.</exception>
    public static async Task<Stream> Open(Stream line, string host, CancellationToken cancel)
    {
        // Certificates may name addresses to load others from. A hostile one could make the game wait there.
        var trust = new X509ChainPolicy { RevocationMode = X509RevocationMode.NoCheck, DisableCertificateDownloads = true };
        if (OnlyTrusted != null)
        {
            trust.TrustMode = X509ChainTrustMode.CustomRootTrust;
            trust.CustomTrustStore.Add(OnlyTrusted);
        }
        bool isRight = true;
        var secure = new SslStream(line);
        try
        {
            await secure.AuthenticateAsClientAsync(new SslClientAuthenticationOptions
            {
                TargetHost = host, CertificateChainPolicy = trust,
                RemoteCertificateValidationCallback = (_, _, chain, faults) =>
                {
                    isRight = faults == SslPolicyErrors.None;
                    string details = string.Join(' ', chain?.ChainStatus.Select(static found => found.Status) ?? []);
                    if (!isRight) Log.Error($"the certificate of {host} does not count: {faults} {details}");
                    return isRight;
                },
            }, cancel).ConfigureAwait(false);
            return secure;
        }
        catch (Exception error) when (error is AuthenticationException or IOException or OperationCanceledException)
        {
            secure.Dispose();
            throw new UnsafeServerException(isRight
                ? "This server offers no secure connection. Without one, Everglow does not sign in."
                : "This server cannot prove that it is the right one. Everglow does not sign in there.");
        }
    }
}

/// <summary>A server to which nothing may be sent. The message is meant for the player.</summary>
public sealed class UnsafeServerException(string message) : Exception(message);
