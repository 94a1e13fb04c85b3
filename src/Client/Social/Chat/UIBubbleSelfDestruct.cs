using Everglow.Engine.Animation;

namespace Everglow.Social;

/// <summary>Takes a bubble away when it has been read.</summary>
public sealed class UIBubbleSelfDestruct : Component
{
    const float LifeTime = 6, ClosingTime = 0.08f;

    /// <summary>It stays until somebody removes it.</summary>
    public bool dontDestruct;

    protected override void OnStart()
    {
        if (!dontDestruct) Run(Live());
    }

    IEnumerator<Wait> Live()
    {
        yield return Wait.Seconds(LifeTime);
        Object.Get<Animator>()?.Trigger("Destroy");
        yield return Wait.Seconds(ClosingTime);
        Object.Destroy();
    }
}
