using Everglow.Entities;

namespace Everglow.World;

public sealed class ResponseGenerateStatue : Response
{
    public bool Success;
    public int ItemID;
    public string? Message;
    public int CooldownRemainingMs;

    [PerVisit] static ResponseGenerateStatue? last;

    public ResponseGenerateStatue() => Cmd = "generateStatue";

    /// <summary>Whether the server tells the same again; the player has read it.</summary>
    bool IsRepeated => last != null && last.Message == Message && !PendingRequests.WasAskedFor(this);

    public override void Execute()
    {
        if (IsRepeated) return;
        last = this;
        StatueGenerator.OnResult(Success, Message ?? "", CooldownRemainingMs);
        // The old picture is shown until somebody asks for a newer one.
        if (Success && SessionState.LoginData?.account?.chars is [{ uid: var first }, ..] && StatuePictures.VersionOf(first) < 0)
            StatuePictures.SetVersion(first, DateTimeOffset.UtcNow.ToUnixTimeMilliseconds());
    }
}
