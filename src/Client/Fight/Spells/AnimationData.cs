namespace Everglow.Fight;

/// <summary>What a spell looks like from the hand to the one whom it hits.</summary>
public sealed class AnimationData
{
    /// <summary>The state of the caster's figure that sends it off; empty for at once.</summary>
    public string AnimationState = "";
    /// <summary>The effects on the way, and where it lands.</summary>
    public string SpellGraphic = "", SpellImpact = "";
    /// <summary>Places of the figures: where it begins, where it goes, where it lands.</summary>
    public string InitAttach = "CastAttach", SpellAttach = "Cast", ImpactAttach = "Origin";
    public bool SpellFollow;
    /// <summary>The landing that the server waits for; -1 for none.</summary>
    public int ImpactId = -1;
    /// <summary>Somebody else who sends it off.</summary>
    public string? OriginTarget;
    public float XOffset, YOffset;
    public string? ProjectileEase;
    public float ProjectileSpeed;
    /// <summary>It goes on from one to the next.</summary>
    public bool Chain;

    /// <summary>Tells the server that it has landed, once.</summary>
    public void SendImpactRequest(string? landedOn = null)
    {
        if (ImpactId < 1) return;
        Tellum.Instance?.sendRequest(new RequestImpact(ImpactId, string.IsNullOrEmpty(landedOn) ? null : landedOn));
        ImpactId = -1;
    }
}
