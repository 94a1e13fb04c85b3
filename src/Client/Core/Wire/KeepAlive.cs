using System.Net.Sockets;

namespace Everglow.Core;

/// <summary>Lets the system break a connection whose other end is out of reach, such as after a sleep or without a network.</summary>
static class KeepAlive
{
    const int FirstAsk = 4, NextAsk = 2, Longest = 10;     // seconds

    public static void Begin(Socket socket)
    {
        try
        {
            socket.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.KeepAlive, true);
            socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveTime, FirstAsk);
            socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveInterval, NextAsk);
            socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveRetryCount, (Longest - FirstAsk) / NextAsk);
            // While something sent is unconfirmed, the system only repeats that, for many minutes.
            if (OperatingSystem.IsLinux()) Set(18, Longest * 1000);        // TCP_USER_TIMEOUT
            else if (OperatingSystem.IsWindows()) Set(5, Longest);         // TCP_MAXRT
            else if (OperatingSystem.IsMacOS()) Set(0x80, Longest);        // TCP_RXT_CONNDROPTIME
        }
        catch (SocketException error) { Log.Info($"a lost connection may be noticed late: {error.Message}"); }

        void Set(int option, int value) => socket.SetRawSocketOption((int)SocketOptionLevel.Tcp, option, BitConverter.GetBytes(value));
    }
}
