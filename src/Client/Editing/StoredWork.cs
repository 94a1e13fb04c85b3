using Newtonsoft.Json;

namespace Everglow.Editing;

/// <summary>
/// Work that a server stores, such as a skill: what it has there, what is being sent, what has changed since, and what it was made from.
/// </summary>
/// <remarks>
/// Answers come late, twice or never, and most do not say what they are about. The editor hears how each attempt to save has ended,
/// and hears it again when a late answer tells otherwise. It does the same then as for a timely one.
/// </remarks>
/// <param name="stored">What the server has.</param>
/// <param name="drafts">Where changes are kept until the server has them, if they shall outlive the game.</param>
/// <param name="number">The number of its draft.</param>
/// <param name="toKeep">Gets the work and what the server has, and leaves out of a draft what has not changed; null keeps all.</param>
public sealed class StoredWork<T>(T stored, Drafts? drafts = null, int number = 0, Func<T, T, T>? toKeep = null) where T : notnull
{
    /// <param name="change">Turns what the server had before into what it has afterwards.</param>
    sealed class Attempt(Func<T, T> change, Func<Response, bool> isTaken, Action<Response?> ended)
    {
        public bool IsWaiting { get; set; } = true;
        public Response? Answer { get; set; }
        public bool? IsTaken => Answer == null ? null : isTaken(Answer);
        public T Apply(T before) => change(before);
        public void Tell() => ended(Answer);
    }

    /// <summary>The oldest that may still be answered, and all that followed it.</summary>
    readonly List<Attempt> attempts = [];
    /// <summary>What the server had before those.</summary>
    T settled = stored;
    bool hasDraft;

    public int Number { get; private set; } = number;
    public T Stored { get; private set; } = stored;
    public T Now { get; private set; } = stored;
    public bool IsChanged => !Now.Equals(Stored);
    /// <summary>When it was changed last; null if earlier games have not written that down.</summary>
    public DateTime? Changed { get; private set; }

    /// <summary>Whether the server has been asked to store it, and has not answered yet.</summary>
    public bool IsSending { get; private set; }

    /// <summary>Whether an answer may still come, however late.</summary>
    public bool IsAwaited => attempts.Count > 0;

    /// <summary>Whether it is being sent just as it is now.</summary>
    public bool IsAllSent => attempts is [.., { IsWaiting: true } last] && last.Apply(Stored).Equals(Now);

    /// <summary>What the changes are based on. With it, a draft shows whether the server has something else by now.</summary>
    public StoredVersion? MadeFrom
    {
        get;
        set
        {
            field = value;
            if (IsChanged) KeepDraft();
        }
    }

    /// <summary>The work as it was left. From now on that draft belongs to this work, which is made from the same.</summary>
    public Draft? TakeDraft()
    {
        if (drafts?.Find(Number) is not { } left) return null;
        (hasDraft, MadeFrom) = (true, left.MadeFrom);
        return left;
    }

    public void Change(T now)
    {
        if (!now.Equals(Now)) Restore(now, DateTime.Now);
    }

    /// <summary>Goes on with changes that are older than this game.</summary>
    public void Restore(T now, DateTime? changed)
    {
        (Now, Changed) = (now, changed);
        KeepDraft();
    }

    /// <summary>Reads more of what the server has.</summary>
    public void Extend(Func<T, T> more) => (settled, Stored, Now) = (more(settled), more(Stored), more(Now));

    /// <summary>Gives the changes up.</summary>
    public void Discard() => Change(Stored);

    void KeepDraft()
    {
        var left = toKeep == null ? Now : toKeep(Now, Stored);
        if (IsChanged) drafts?.Keep(Number, new(JsonConvert.SerializeObject(left), MadeFrom, Changed));
        else if (hasDraft) drafts?.Drop(Number);
        hasDraft = IsChanged;
    }

    /// <summary>Asks a game server to store something, unless it is being asked for just that.</summary>
    /// <param name="change">Turns what the server has now into what it will have.</param>
    /// <param name="ended">Gets the answer, or null when none came in time.</param>
    public void Send<TAnswer>(Request<TAnswer> request, Func<T, T> change, Func<TAnswer, bool> isTaken, Action<TAnswer?> ended)
        where TAnswer : Response
    {
        var attempt = new Attempt(change, answer => isTaken((TAnswer)answer), answer => ended((TAnswer?)answer));
        if (!PendingRequests.Send(request, answer => End(attempt, answer), hearsLate: true)) return;
        attempts.Add(attempt);
        IsSending = true;
    }

    /// <summary>Waits for a web server, which answers each request on its own line. <see cref="Confirm"/> what it has stored.</summary>
    public async Task<TAnswer> Send<TAnswer>(Task<TAnswer> request)
    {
        IsSending = true;
        try { return await request; }
        finally { IsSending = false; }
    }

    void End(Attempt attempt, Response? answer)
    {
        attempt.IsWaiting = false;
        IsSending = attempts.Exists(static it => it.IsWaiting);
        int first = attempts.IndexOf(attempt);
        if (first < 0) return;                     // what has become of it is known from elsewhere
        if (answer == null)
        {
            attempt.Tell();
            return;
        }

        // If later ones have been answered before, those were the answers to this one and to those between: they come in order.
        int last = Math.Max(first, attempts.FindLastIndex(static it => it.Answer != null));
        var told = attempts.ConvertAll(static it => it.IsTaken);
        for (int i = first; i < last; i++) attempts[i].Answer = attempts[i + 1].Answer;
        attempts[last].Answer = answer;

        Stored = attempts.Where(static it => it.IsTaken == true).Aggregate(settled, static (before, it) => it.Apply(before));
        var news = attempts.Where((it, i) => it.IsTaken != told[i]).ToList();
        while (attempts is [{ Answer: not null } oldest, ..])
        {
            if (oldest.IsTaken == true) settled = oldest.Apply(settled);
            attempts.RemoveAt(0);
        }
        if (!IsChanged) KeepDraft();
        foreach (var it in news) it.Tell();
    }

    /// <summary>Tells that it is stored like that, from wherever this is known.</summary>
    public void Confirm(T stored)
    {
        attempts.RemoveAll(static it => !it.IsWaiting);
        settled = Stored = stored;
        KeepDraft();
    }

    /// <summary>Tells it from the version that the server has by now.</summary>
    /// <param name="name">What staff call it.</param>
    public string Compare(string name, StoredVersion theirs)
    {
        static string Time(DateTime? time) => $"{time:MMM d, HH:mm}";
        string mine = Changed != null ? $"changed {Time(Changed)}" : IsChanged ? "from an earlier game" : "as you opened it";
        string saved = MadeFrom == null ? $"seen {Time(theirs.Seen)}" : $"saved after {Time(MadeFrom.Seen)}";
        return $"Yours, {mine}:\n\"{Util.PlainTitle(name)}\"\n\nThe server's, {saved}:\n\"{Util.PlainTitle(theirs.Name)}\"";
    }

    /// <summary>Tells what the server has now, and the number that it has given it.</summary>
    public void Rebase(int given, StoredVersion madeFrom)
    {
        if (given != Number) drafts?.Drop(Number);
        (Number, MadeFrom) = (given, madeFrom);
    }
}
