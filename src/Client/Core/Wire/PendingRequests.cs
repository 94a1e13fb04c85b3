namespace Everglow.Core;

/// <summary>A request that the server answers with a <typeparamref name="T"/>. <see cref="PendingRequests"/> sends it.</summary>
public abstract class Request<T> : Request where T : Response
{
    protected Request() { }
    protected Request(string c) : base(c) { }
    protected Request(string c, params ReadOnlySpan<object?> parameters) : base(c, parameters) { }

    /// <summary>Whether an answer belongs to this request, for answers that name what they are about.</summary>
    public virtual bool IsAnswer(T response) => true;

    /// <summary>Whether an answer says just what was sent. Of several requests that it fits, it belongs to that one.</summary>
    public virtual bool IsShownBy(T response) => false;

    /// <summary>Whether a server may refuse it with a line in the chat alone, which names no request.</summary>
    public virtual bool IsRefusedInChat => false;

    /// <summary>
    /// What the player reads when no answer comes and the sender has no remedy; null for what the player has not asked for.
    /// </summary>
    public virtual string? WhenUnanswered() => PendingRequests.TryAgain;
}

/// <summary>
/// Requests that wait for their answer. The same request cannot be sent again meanwhile, so a second press changes nothing.
/// </summary>
/// <remarks>
/// The answer's own <see cref="Response.Execute"/> changes the game, whenever and however often it arrives. The sender's callback is called
/// once: with the answer, or without one after <see cref="Patience"/>, although the server may have carried out the request. Who hears late
/// answers is called again then. A refusal in the chat ends a request too; the player reads it there.
/// </remarks>
public static class PendingRequests
{
    /// <summary>Seconds until a request counts as unanswered.</summary>
    public const float Patience = 5;
    public const string TryAgain = "The server has not answered. Please try again.";

    sealed record Pending(Request Request, Func<Response, bool> Takes, Func<Response, bool> IsShownBy, Action<Response?>? Ended,
        bool HearsLate, string? Excuse, bool IsRefusedInChat, float Until);

    [PerVisit] static readonly List<Pending> pending = [], givenUp = [];
    [PerVisit] static readonly Dictionary<Type, Response> last = [];

    /// <summary>Raised when a request begins to wait or ends.</summary>
    public static Signal Changed { get; } = new();

    /// <summary>Raised with what the player must know about a request without an answer.</summary>
    public static Signal<string> Unanswered { get; } = new();

    public static bool IsPending(string cmd) => pending.Exists(one => one.Request.Cmd == cmd);

    /// <summary>Whether a request waits for such an answer.</summary>
    public static bool IsAwaited(Response answer) => pending.Exists(one => one.Takes(answer));

    /// <summary>Sends the request, unless the same one still waits for its answer.</summary>
    /// <param name="ended">Gets the answer after it was carried out, or null when none came.</param>
    /// <param name="hearsLate">Whether it also gets an answer that comes after that.</param>
    public static bool Send<T>(Request<T> request, Action<T?>? ended = null, bool hearsLate = false) where T : Response =>
        Add(request, ended == null ? null : answer => ended(answer as T), hearsLate);

    /// <param name="ended">Also gets a refusal in the chat.</param>
    static bool Add<T>(Request<T> request, Action<Response?>? ended, bool hearsLate = false) where T : Response
    {
        if (pending.Exists(one => one.Request.IsSame(request))) return false;
        pending.Add(new(request, answer => answer is T its && request.IsAnswer(its), answer => request.IsShownBy((T)answer),
            ended, hearsLate, ended == null ? request.WhenUnanswered() : null, request.IsRefusedInChat,
            Host.Current.Clock.Unscaled + Patience));
        Tellum.Instance?.sendRequest(request);
        Changed.Raise();
        return true;
    }

    /// <summary>Sends what no player would ask for again, and sends it once more when no answer comes.</summary>
    /// <param name="isWanted">Whether the second attempt is still of use.</param>
    /// <param name="ended">Gets the answer, or null when none came to either; without it the player is told.</param>
    public static bool Insist<T>(Request<T> request, Func<bool> isWanted, Action<T?>? ended = null)
        where T : Response => Add(request, answer =>
    {
        if (answer == null && isWanted()) Send(request, ended);
        else ended?.Invoke(answer as T);
    });

    /// <summary>Whether nobody waits for an answer any more that was asked for.</summary>
    internal static bool IsLate(Response answer) => !pending.Exists(one => one.Takes(answer)) && givenUp.Exists(one => one.Takes(answer));

    /// <summary>Whether an answer was asked for and has not come before. It may be late.</summary>
    internal static bool WasAskedFor(Response answer) => pending.Concat(givenUp).Any(one => one.Takes(answer));

    /// <summary>Whether the server only says again what it has said last. Two equal answers to two requests are both news.</summary>
    internal static bool IsRepeated<T>(T answer, Func<T, T, bool> isSame) where T : Response
    {
        if (last.GetValueOrDefault(typeof(T)) is T before && isSame(before, answer) && !WasAskedFor(answer)) return true;
        last[typeof(T)] = answer;
        return false;
    }

    /// <summary>Answers come in the order of the requests, so the oldest that it fits has been answered, if it names none.</summary>
    internal static void Answer(Response response)
    {
        if (response.IsRefusal && pending.Find(static one => one.IsRefusedInChat) is { } refused)
        {
            // The line may be about something else.
            if (refused.HearsLate) givenUp.Add(refused);
            End(refused, response);
            return;
        }
        var answered = Find(pending, response, true) ?? Find(givenUp, response, true)
            ?? Find(pending, response, false) ?? Find(givenUp, response, false);
        if (answered == null) return;
        if (!givenUp.Remove(answered)) End(answered, response);
        else if (answered.HearsLate) Tell(answered, response);
    }

    // Asked for every message, of which there are several in a frame, so it makes no closures.
    static Pending? Find(List<Pending> requests, Response answer, bool isShown)
    {
        foreach (var one in requests)
            if (one.Takes(answer) && (!isShown || one.IsShownBy(answer))) return one;
        return null;
    }

    internal static void GiveUpOld()
    {
        while (pending.Count > 0 && pending[0].Until <= Host.Current.Clock.Unscaled)
        {
            Log.Warning($"'{pending[0].Request.Cmd}' was not answered");
            var old = pending[0];
            givenUp.Add(old);
            End(old, null);
            if (old.Excuse != null) Unanswered.Raise(old.Excuse);
        }
    }

    static void End(Pending one, Response? answer)
    {
        pending.Remove(one);
        Tell(one, answer);
        Changed.Raise();
    }

    static void Tell(Pending one, Response? answer)
    {
        try { one.Ended?.Invoke(answer); }
        catch (Exception error) { Log.Error($"what followed '{one.Request.Cmd}' failed: {error}"); }
    }
}
