using Everglow.Entities;
using Everglow.Items;

namespace Everglow.World;

/// <summary>Notices a server that hangs: the connection stands, but nothing comes any more.</summary>
/// <remarks>
/// Others are merely quiet. So a silent server is asked something harmless, and given up only if it has always answered that before,
/// more than once.
/// </remarks>
public sealed class SilenceWatch : Component
{
    const float FirstAsked = 2;
    const int Enough = 2, Never = -1;

    /// <summary>Seconds of silence until the server is asked, and until it is given up.</summary>
    public float UntilAsked = 6, Longest = 13;

    float silence;
    double last;
    int received, item, answers;
    bool isAsked;

    protected override void OnEnabled() => (silence, isAsked, answers, item) = (UntilAsked - FirstAsked, false, 0, 0);

    protected override void OnUpdate()
    {
        double now = Environment.TickCount64 / 1000.0, passed = now - last;
        last = now;
        if (answers == Never || Entity.mainPlayer is not { } player || Tellum.Instance is not { HasSocket: true } line) return;
        // The game's time stands still while the game does, and scripts make it faster than the server.
        silence += MathF.Min(Clock.UnscaledDelta, (float)passed);
        // The first questions come in any case, to learn whether the server answers them.
        if (received != line.Received && (isAsked || answers >= Enough)) (silence, isAsked) = (0, false);
        received = line.Received;
        if (silence >= UntilAsked && !isAsked)
        {
            // Always the same one: a server may know nothing of others, and not answer.
            if (item == 0) item = player.Class?.ID ?? 1;
            isAsked = PendingRequests.Send(new RequestItemSponsors(item), Learn);
        }
        if (!isAsked || silence < Longest || answers < Enough) return;
        Log.Error($"the server has said nothing for {Longest} seconds");
        line.Disconnect("Connection to the server lost!");
    }

    void Learn(ResponseItemSponsors? answer)
    {
        if (answer != null) answers++;
        else if (answers < Enough || !isAsked) answers = Never;
    }
}
