using Everglow.Entities;
using Everglow.Items;

namespace Everglow.World;

/// <summary>Notices a server that hangs: the connection stands, but nothing comes any more.</summary>
/// <remarks>Others are merely quiet. So a silent server is asked something harmless, and given up only if it has always answered that before.</remarks>
public sealed class SilenceWatch : Component
{
    const float FirstAsked = 2;

    /// <summary>Seconds of silence until the server is asked, and until it is given up.</summary>
    public float UntilAsked = 6, Longest = 13;

    float silence;
    double last;
    int received;
    bool isAsked;
    bool? answers;

    protected override void OnEnabled() => (silence, isAsked, answers) = (UntilAsked - FirstAsked, false, null);

    protected override void OnUpdate()
    {
        double now = Environment.TickCount64 / 1000.0, passed = now - last;
        last = now;
        if (answers == false || Entity.mainPlayer is not { } player || Tellum.Instance is not { HasSocket: true } line) return;
        // The game's time stands still while the game does, and scripts make it faster than the server.
        silence += MathF.Min(Clock.UnscaledDelta, (float)passed);
        // The first question comes in any case, to learn whether the server answers it.
        if (received != line.Received && (isAsked || answers != null)) (silence, isAsked) = (0, false);
        received = line.Received;
        if (silence >= UntilAsked && !isAsked) isAsked = PendingRequests.Send(new RequestItemSponsors(player.Class?.ID ?? 1), Learn);
        if (!isAsked || silence < Longest || answers != true) return;
        Log.Error($"the server has said nothing for {Longest} seconds");
        line.Disconnect("Connection to the server lost!");
    }

    void Learn(ResponseItemSponsors? answer)
    {
        if (answer != null) answers ??= true;
        else if (answers == null || !isAsked) answers = false;
    }
}
