/*
 * Answers HTTP requests on a loopback port that the system picks, so that tests can download
 * without a real network. The constructor starts listening and leaves an accept loop running
 * unawaited; a connection is read once, shown to `hear`, and answered by the test's delegate,
 * which can use Send. Dispose stops the listener, and the failing accept ends the loop.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Everglow.Engine.Platform;

namespace Everglow.Engine.Tests;

/// <summary>A web server on this machine that answers as a test says.</summary>
sealed class LocalWeb : IDisposable
{
    readonly TcpListener server = new(IPAddress.Loopback, 0);
    readonly Func<string, NetworkStream, Task> answer;

    readonly Action<string>? hear;

    /// <param name="answer">Gets the path that was asked for, without its query, and where the answer goes.</param>
    /// <param name="hear">Gets each request with its headers.</param>
    public LocalWeb(Func<string, NetworkStream, Task> answer, Action<string>? hear = null)
    {
        (this.answer, this.hear) = (answer, hear);
        server.Start();
        OwnNetwork.IsChosen = static (_, _) => true;
        _ = Serve();
    }

    public void Dispose() => server.Dispose();

    public string AddressOf(string path) => $"http://127.0.0.1:{((IPEndPoint)server.LocalEndpoint).Port}/{path}";

    public static async Task Send(NetworkStream to, byte[] body, int? length = null, string status = "200 OK")
    {
        // A `length` other than the body's size announces more or less than is sent, as in a
        // download that breaks off.
        await to.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 {status}\r\nContent-Length: {length ?? body.Length}\r\nConnection: "
            + "close\r\n\r\n"));
        await to.WriteAsync(body);
    }

    async Task Serve()
    {
        try
        {
            while (true) _ = Serve(await server.AcceptTcpClientAsync());
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
    }

    async Task Serve(TcpClient client)
    {
        using var own = client;
        try
        {
            var stream = client.GetStream();
            byte[] request = new byte[4096];
            // A connection that closes before 16 bytes throws EndOfStreamException, an
            // IOException, which the handler below swallows.
            int read = await stream.ReadAtLeastAsync(request, 16);
            string text = Encoding.ASCII.GetString(request, 0, read);
            hear?.Invoke(text);
            // "GET /a/b?x=1 HTTP/1.1" gives "/a/b" as its second piece, and "a/b" without the
            // slash.
            await answer(text.Split(' ', '?')[1][1..], stream);
        }
        catch (IOException) { }
    }
}
