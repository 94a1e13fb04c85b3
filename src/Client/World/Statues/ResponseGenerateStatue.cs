using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.World;

public sealed class ResponseGenerateStatue : Response
{
    public bool Success;
    public int ItemID;
    public string? Message;
    public int CooldownRemainingMs;

    public ResponseGenerateStatue() => Cmd = "generateStatue";

    public override void Execute()
    {
        if (PendingRequests.IsRepeated(this, static (before, now) => before.Message == now.Message)) return;
        StatueGenerator.OnResult(Success, Message ?? "", CooldownRemainingMs);
        // The old picture is shown until somebody asks for a newer one.
        if (Success && SessionState.LoginData?.account?.chars is [{ charid: var first }, ..] && StatuePictures.CurrentVersion(first) < 0)
            StatuePictures.SetVersion(first, DateTimeOffset.UtcNow.ToUnixTimeMilliseconds());
    }
}
