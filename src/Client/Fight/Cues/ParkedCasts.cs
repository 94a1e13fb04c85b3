namespace Everglow.Fight;

/// <summary>Delays the second part of a skill until the first has been shown.</summary>
/// <param name="isLive">Whether a skill instance still has something to show.</param>
public sealed class ParkedCasts(Predicate<int> isLive)
{
    const float ParkTimeout = 5, TraitGap = 0.25f;
    const int CastIdCap = 16;

    readonly record struct Parked(int id, Action run, float at);
    readonly record struct Gapped(Action run, float due);

    readonly List<Parked> parked = [];
    readonly List<Gapped> gapped = [];
    /// <summary>The skill instance of each cast, by the server's number for the cast.</summary>
    readonly SortedList<int, int> castIds = [];

    static float Now => Host.Current.Clock.Unscaled;

    public void RecordCast(int seq, int instanceID)
    {
        if (castIds.Count >= CastIdCap && !castIds.ContainsKey(seq)) castIds.RemoveAt(0);
        castIds[seq] = instanceID;
    }

    public void ForgetCastsFor(int instanceID)
    {
        for (int i = castIds.Count - 1; i >= 0; i--)
            if (castIds.GetValueAtIndex(i) == instanceID) castIds.RemoveAt(i);
    }

    /// <summary>Delays an action until a cast is over.</summary>
    /// <returns>Whether it waits; else the caller has to run it now.</returns>
    public bool ParkAfterCast(int seq, Action run)
    {
        if (castIds.TryGetValue(seq, out int id) && isLive(id)) parked.Add(new(id, run, Now));
        else if (gapped.Count > 0) gapped.Add(new(run, Now));
        else return false;
        return true;
    }

    /// <summary>Runs the actions that have waited long enough.</summary>
    public void ReleaseDone()
    {
        if (parked.Count == 0 && gapped.Count == 0) return;
        float now = Now;
        for (int i = 0; i < parked.Count; i++)
        {
            var it = parked[i];
            bool isLate = now - it.at >= ParkTimeout;
            if (!isLate && isLive(it.id)) continue;
            parked.RemoveAt(i--);
            gapped.Add(new(it.run, isLate ? now : now + TraitGap));
        }
        RunDueGapped(now);
    }

    void RunDueGapped(float now)
    {
        int due = 0;
        while (due < gapped.Count && now >= gapped[due].due) due++;
        if (due == 0) return;
        var runs = gapped.Take(due).Select(static it => it.run).ToList();
        gapped.RemoveRange(0, due);
        RunParked(runs);
    }

    public static void RunParked(List<Action> runs)
    {
        foreach (var run in runs)
        {
            try { run(); }
            catch (Exception error) { Log.Error(error.ToString()); }
        }
    }

    /// <summary>The instance number is used for another skill, so the cast that had it is over.</summary>
    public void ReleaseParkedOn(int id)
    {
        if (parked.Count == 0) return;
        float now = Now;
        foreach (var it in parked)
            if (it.id == id) gapped.Add(new(it.run, now));
        parked.RemoveAll(it => it.id == id);
        RunDueGapped(now);
    }

    public List<Action> TakeParked()
    {
        if (parked.Count == 0 && gapped.Count == 0) return [];
        List<Action> all = [.. gapped.Select(static it => it.run), .. parked.Select(static it => it.run)];
        gapped.Clear();
        parked.Clear();
        return all;
    }

    public void ReleaseParked() => RunParked(TakeParked());
}
