namespace Everglow.Engine.Platform;

/// <summary>While it lives, the game does what the player has pressed something for. Only then may a page open.</summary>
/// <example><code>
/// using (PlayerPress.Handle()) thing.OnWorldPress(world);
/// </code></example>
public readonly ref struct PlayerPress
{
    static int handlers;
    static bool isNew;

    readonly int added;

    PlayerPress(int added) => handlers += this.added = added;

    /// <summary>Whether one lives now.</summary>
    public static bool IsHandled => handlers > 0;

    public static PlayerPress Handle() => new(1);
    public void Dispose() => handlers -= added;

    /// <summary>The player has pressed a key, a button or the screen.</summary>
    internal static void Begin() => isNew = true;

    /// <summary>Whether a press is being handled that nobody has used for this yet.</summary>
    internal static bool Use()
    {
        bool may = handlers > 0 && isNew;
        if (may) isNew = false;
        return may;
    }
}
