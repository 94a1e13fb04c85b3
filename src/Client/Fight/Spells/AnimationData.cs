namespace Everglow.Fight;

/// <summary>The effects of a spell from the caster to the target.</summary>
public sealed class AnimationData
{
    /// <summary>The animation state of the caster that launches it; empty for at once.</summary>
    public string AnimationState = "";
    /// <summary>The effects of the projectile and of its impact.</summary>
    public string SpellGraphic = "", SpellImpact = "";
    /// <summary>Places on the figures: where it starts, where it flies to, where the impact is shown.</summary>
    public string InitAttach = "CastAttach", SpellAttach = "Cast", ImpactAttach = "Origin";
    public bool SpellFollow;
    /// <summary>The impact that the server waits for; -1 for none.</summary>
    public int ImpactId = -1;
    /// <summary>Another entity that launches it.</summary>
    public string? OriginTarget;
    public float XOffset, YOffset;
    public string? ProjectileEase;
    public float ProjectileSpeed;
    /// <summary>Whether it flies on from one target to the next.</summary>
    public bool Chain;

    /// <summary>Tells the server about the impact, once.</summary>
    public void SendImpactRequest(string? landedOn = null)
    {
        if (ImpactId < 1) return;
        Tellum.Instance?.sendRequest(new RequestImpact(ImpactId, string.IsNullOrEmpty(landedOn) ? null : landedOn));
        ImpactId = -1;
    }
}
