namespace Everglow.Entities;

/// <summary>Numbers what the server tells. Much of it is shown late, such as a hit, and must not replace what was told since.</summary>
public static class News
{
    const int MostInMessage = 10_000;
    static long last;

    public static long Next() => ++last;

    /// <summary>Makes an action that can carry out the rest of a message later, with the numbers that it would get now.</summary>
    public static Action Late(Action rest)
    {
        long place = last;
        last += MostInMessage;
        return () =>
        {
            long now = last;
            last = place;
            try { rest(); }
            finally { last = now; }
        };
    }
}
