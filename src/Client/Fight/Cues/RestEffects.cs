using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Fight;

/// <summary>Effects that are shown whenever an entity is idle.</summary>
public sealed class RestEffects(EntityAnimationControl control)
{
    readonly Dictionary<string, List<SceneObject>> persistentParticlesByState = [];
    readonly List<ParticleTime> idleParticleCues = [];

    /// <summary>Keeps an effect for every idle state, and shows it at once if the entity is idle now.</summary>
    public void AddIdleParticleCue(ParticleTime cue)
    {
        if (idleParticleCues.Exists(known => known.animationKey == cue.animationKey && known.particleFX == cue.particleFX
            && known.targetStrings.SequenceEqual(cue.targetStrings))) return;
        idleParticleCues.Add(cue);
        if (control.Playing is { } now && control.RestOf(now) == cue.animationKey) SpawnIdleCue(cue.animationKey, cue);
    }

    /// <summary>Shows the effects of an idle state for as long as it lasts.</summary>
    public void SpawnIdleParticles(string state, List<ParticleTime>? queued)
    {
        for (int i = 0; i < queued?.Count; i++) SpawnIdleCue(state, queued[i]);
        foreach (var cue in idleParticleCues)
            if (cue.animationKey == state) SpawnIdleCue(state, cue);
    }

    void SpawnIdleCue(string state, ParticleTime cue)
    {
        if (!persistentParticlesByState.TryGetValue(state, out var shown)) persistentParticlesByState[state] = shown = [];
        foreach (string who in cue.targetStrings)
            if (Entity.Nearby(who) is { } it && it.inSameFrame()
                && NodeParticle.SpawnParticle(it, cue, true, control.character) is { } effect) shown.Add(effect);
    }

    public void ClearPersistentIdleParticles(string state)
    {
        if (!persistentParticlesByState.Remove(state, out var shown)) return;
        foreach (var effect in shown) effect.OrNull()?.Destroy();
    }

    public void ClearPersistentIdleParticles()
    {
        foreach (string state in persistentParticlesByState.Keys.ToArray()) ClearPersistentIdleParticles(state);
    }
}
