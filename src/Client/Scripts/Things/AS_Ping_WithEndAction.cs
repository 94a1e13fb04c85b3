using System.Net;
using System.Net.NetworkInformation;

namespace Everglow.Scripts;

/// <summary>Measures how long an answer of another machine takes. The game stands still meanwhile.</summary>
public sealed class AS_Ping_WithEndAction : ActionScript
{
    public enum AddressTypes { IP, Website }

    public string ServerAddress = "127.0.0.1";
    public AddressTypes AddressType;
    /// <summary>How long it waits, in milliseconds.</summary>
    public int TimeOut = 1000;
    public bool isShowDebugLog;

    /// <summary>How long the last answer took, in milliseconds.</summary>
    [CodeOnly] public long replyTime { get; private set; }
    [CodeOnly] public bool isPingSuccess { get; private set; }

    public override void StartAction()
    {
        if (isShowDebugLog) Log.Info("Starting Ping to " + ServerAddress);
        isPingSuccess = false;
        try
        {
            // The name of a website is looked up within the same time.
            var asked = Task.Run(Ask);
            if (!asked.Wait(TimeOut + 50)) return;
            var reply = asked.Result;
            (replyTime, isPingSuccess) = (reply.RoundtripTime, reply.Status == IPStatus.Success);
            if (isShowDebugLog)
                Log.Info($"Reply not null. Status :  {reply.Status} \n Time : {reply.RoundtripTime} \n Address : {reply.Address}");
        }
        catch (Exception) { Log.Info("PING ERROR: The ping failed the Try. This is the Catch."); }
    }

    async Task<PingReply> Ask()
    {
        using var ping = new Ping();
        return AddressType == AddressTypes.IP ? await ping.SendPingAsync(IPAddress.Parse(ServerAddress), TimeOut)
            : await ping.SendPingAsync(ServerAddress, TimeOut);
    }
}
