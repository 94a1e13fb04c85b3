using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Everglow.PracticeServer;

/// <summary>An HTTP connection: answers one request after the other.</summary>
sealed class WebConnection(Socket socket, WebServices services) : IConnection
{
    const int LongestHead = 32 << 10, LargestBody = 4 << 20, LargestOfStrangers = 16 << 10;

    // What has arrived and is not read yet.
    byte[] buffer = new byte[4096];
    int filled;

    public bool IsOwn { get; private set; }

    public async Task Run()
    {
        socket.NoDelay = true;
        try
        {
            while (await Serve()) { }
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException or IOException) { }
        finally { Close(); }
    }

    public void Close()
    {
        try { socket.Shutdown(SocketShutdown.Both); } catch (Exception e) when (e is SocketException or ObjectDisposedException) { }
        socket.Dispose();
    }

    /// <summary>Answers the next request; returns false if it was the last.</summary>
    async Task<bool> Serve()
    {
        int length = await FindHead();
        if (length < 0) return false;
        if (length > LongestHead) return await Refuse(HttpStatusCode.RequestHeaderFieldsTooLarge);
        Exchange exchange;
        long? expected;
        try
        {
            exchange = new Exchange(Encoding.Latin1.GetString(buffer, 0, length));
            expected = exchange.Length;
        }
        catch (FormatException) { return await Refuse(HttpStatusCode.BadRequest); }
        if (expected is not { } size) return await Refuse(HttpStatusCode.LengthRequired);
        IsOwn |= exchange.IsOwn = services.IsOwn(exchange);
        if (size > (exchange.IsOwn ? LargestBody : LargestOfStrangers)) return await Refuse(HttpStatusCode.RequestEntityTooLarge);

        Drop(length + 4);
        if (size > 0) exchange.Body = await ReadBody((int)size);
        await services.Answer(exchange);
        await Send(exchange.Status, exchange.Type, exchange.Answer, exchange.Method != "HEAD", exchange.IsLast);
        return !exchange.IsLast;
    }

    /// <summary>
    /// Receives until the empty line after the headers; returns the length before it, or -1 if the client has closed the connection.
    /// </summary>
    async Task<int> FindHead()
    {
        while (true)
        {
            int end = buffer.AsSpan(0, filled).IndexOf("\r\n\r\n"u8);
            if (end >= 0) return end;
            if (filled > LongestHead) return filled;
            if (filled == buffer.Length) Array.Resize(ref buffer, buffer.Length * 2);
            int count = await socket.ReceiveAsync(buffer.AsMemory(filled));
            if (count == 0) return -1;
            filled += count;
        }
    }

    async Task<string> ReadBody(int size)
    {
        byte[] body = new byte[size];
        int at = Math.Min(size, filled);
        buffer.AsSpan(0, at).CopyTo(body);
        Drop(at);
        while (at < size)
        {
            int count = await socket.ReceiveAsync(body.AsMemory(at));
            if (count == 0) throw new EndOfStreamException();
            at += count;
        }
        return Encoding.UTF8.GetString(body);
    }

    void Drop(int count)
    {
        buffer.AsSpan(count, filled - count).CopyTo(buffer);
        filled -= count;
    }

    async Task<bool> Refuse(HttpStatusCode status)
    {
        await Send((int)status, "text/plain", [], false, true);
        return false;
    }

    async Task Send(int status, string type, byte[] answer, bool withBody, bool isLast)
    {
        using var phrase = new HttpResponseMessage((HttpStatusCode)status);
        string head = $"HTTP/1.1 {status} {phrase.ReasonPhrase}\r\nContent-Type: {type}\r\nContent-Length: {answer.Length}\r\n"
            + (isLast ? "Connection: close\r\n\r\n" : "\r\n");
        await SendAll(Encoding.ASCII.GetBytes(head));
        if (withBody) await SendAll(answer);
    }

    async Task SendAll(ReadOnlyMemory<byte> bytes)
    {
        while (bytes.Length > 0) bytes = bytes[await socket.SendAsync(bytes)..];
    }
}
