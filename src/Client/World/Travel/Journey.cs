using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>The player's wish to be elsewhere.</summary>
/// <remarks>The server moves him before it answers: if the answer is lost, he stands where nobody sees him.</remarks>
public static class Journey
{
    const float Patience = 7;

    [PerVisit] static Request? wish;

    /// <summary>Whether the player has set out, and neither arrived nor been refused.</summary>
    public static bool IsUnderWay => wish != null;

    /// <summary>Goes on with a journey, after a question if the player would lose furniture that he has not saved.</summary>
    public static Action<Action, Action?> Leaving { get; set; } = static (go, _) => go();

    /// <summary>Begins a journey that the player has chosen in a window or in the chat, unless he fights, which he is told.</summary>
    /// <param name="stay">What to do if he then stays after all.</param>
    /// <returns>Whether he can.</returns>
    public static bool Choose(Request request, Action? stay = null)
    {
        if (Entity.mainPlayer?.canChangeMaps() != true) return false;
        Begin(request, stay);
        return true;
    }

    /// <summary>Asks the server to bring the player out of this map.</summary>
    public static void Begin(Request request, Action? stay = null) =>
        Leaving(() => MapMatrixWiring.BeforeLeaving(() => Go(request), stay), stay);

    /// <summary>Asks the server to bring the player elsewhere, and once more if it does not answer.</summary>
    public static void Go(Request request)
    {
        wish = request;
        Tellum.Instance?.sendRequest(request);
        Game.Instance?.Run(UINotify.AskForPatience(() => wish == request));
        Game.Instance?.Run(AskAgain(request));
    }

    /// <summary>The server has brought the player somewhere, or told him why not.</summary>
    public static void End() => wish = null;

    static IEnumerator<Wait> AskAgain(Request request)
    {
        yield return Wait.Seconds(Patience);
        if (wish != request) yield break;
        Tellum.Instance?.sendRequest(request);
        yield return Wait.Seconds(Patience);
        if (wish != request) yield break;
        End();
        PendingRequests.Unanswered.Raise(PendingRequests.TryAgain);
    }
}
