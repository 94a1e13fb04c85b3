namespace Everglow.Fight;

/// <summary>When a block that comes with an animation ends.</summary>
public enum RestrictionReleaseMode { AtTime, OnExit, Manual }

/// <summary>Something that happens in a state, at a share of its length.</summary>
public abstract class BaseTime(string animationKey, float time)
{
    public readonly string animationKey = animationKey;
    public readonly float time = time;
}

/// <summary>An effect on an entity.</summary>
public sealed class ParticleTime(string animationKey, float time) : BaseTime(animationKey, time)
{
    public List<string> targetStrings = [];
    public string particleFX = "", follow = "";
    public float x, y, animSpeed = 1;
    public float? lifeSeconds;
}

/// <summary>A hitbox that is tested at that moment.</summary>
public sealed class BoxTime(string animationKey, float time) : BaseTime(animationKey, time)
{
    public string Slot = "", ContextId = "";
    public float X, Y, Width, Height;
}

public sealed class SoundTime(string animationKey, float time, string sound, float minPitch, float maxPitch) : BaseTime(animationKey, time)
{
    public readonly string sound = sound;
    public readonly float minPitch = minPitch, maxPitch = maxPitch;
}

public sealed class RestrictionReleaseTime(string animationKey, float time, RestrictionReleaseMode releaseMode)
    : BaseTime(animationKey, time)
{
    public readonly RestrictionReleaseMode releaseMode = releaseMode;
}

/// <summary>What the caster can't do while an animation plays.</summary>
/// <param name="slotException">The numbers of skills that work all the same, counted from 1 and separated by commas.</param>
public sealed record RestrictTime(bool direction, bool movement, bool skills, string? slotException, RestrictionReleaseMode releaseMode);

/// <summary>A cooldown that begins with an animation, in milliseconds.</summary>
public sealed record CDTime(int slot, float cd);

/// <summary>The impact sound of an effect.</summary>
public sealed record ImpactSound(string animationKey, string sound, float minPitch, float maxPitch);

/// <summary>The impact effect of an aura.</summary>
public sealed record ImpactAura(string auraKey, string impact);

/// <summary>An aura that is announced when the animation begins.</summary>
public sealed record AuraTime(string name, string targetString, AuraNotifyMeta meta);
