using Everglow.Engine.Animation;

namespace Everglow.Social;

/// <summary>Removes a speech bubble after some time.</summary>
public sealed class UIBubbleSelfDestruct : Component
{
    const float LifeTime = 6, ClosingTime = 0.08f;

    /// <summary>Whether it stays until it is removed by code.</summary>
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
