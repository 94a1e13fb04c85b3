namespace Everglow.Core;

/// <summary>Stops scripts that start themselves again and again within one call.</summary>
sealed class CallDepth(Component owner)
{
    const int Most = 16, MostOfAll = 64;

    static int all;
    int own;
    bool isTold;

    /// <summary>Begins a call; each one that is allowed ends with <see cref="Leave"/>.</summary>
    public bool TryEnter()
    {
        if (own < Most && all < MostOfAll)
        {
            own++;
            all++;
            return true;
        }
        if (!isTold) Log.Error($"{owner.Object.Path}: {owner.GetType().Name} starts itself without end, and is stopped");
        isTold = true;
        return false;
    }

    public void Leave()
    {
        own--;
        all--;
    }
}
