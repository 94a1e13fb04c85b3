/*
 * Silences the particle systems and trails below an object while it is moved, and afterwards
 * restarts those that were active. StopForTransition notes the active ones in _wasPlaying and
 * _wasEmitting, and Resume reads and empties both sets. A map change arrives through TellAll,
 * which stops and later resumes; a jump goes through HoldUntilSettled, where the coroutine Settle
 * resumes after two frames. While _settleHold is set, the resuming belongs to that coroutine.
 */
using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Stops the effects of an entity when it is moved abruptly, and restarts them afterwards.</summary>
[ForArchives]
public sealed class ParticleDisablerOnMapSwitch : Component
{
    readonly List<ParticleSystem> Particles = [];
    readonly List<TrailRenderer> Trails = [];
    readonly HashSet<ParticleSystem> _wasPlaying = [];
    readonly HashSet<TrailRenderer> _wasEmitting = [];
    Routine? _settleHold;

    public bool IsStoppedForTransition { get; private set; }

    public static ParticleDisablerOnMapSwitch? AttachTo(SceneObject? it) =>
        it == null ? null : it.Get<ParticleDisablerOnMapSwitch>() ?? it.Add<ParticleDisablerOnMapSwitch>();

    protected override void OnEnabled()
    {
        if (Particles.Count == 0) Collect();
        // Being disabled drops the wait but leaves the flag set, so an interrupted stop is ended
        // here.
        if (IsStoppedForTransition) Resume();
    }

    protected override void OnDisabled() => _settleHold = null;

    /// <summary>Stops all effects when the player leaves a map or a cell, and lets them go on in the next one.</summary>
    public static void TellAll(bool leaves)
    {
        var all = new List<ParticleDisablerOnMapSwitch>();
        Scenes.All(all);
        foreach (var it in all)
            if (leaves) it.OnMapStartLoading();
            else it.OnMapEndLoading();
    }

    void Collect()
    {
        Particles.Clear();
        Trails.Clear();
        Object.GetAllBelow(Particles, true);
        Object.GetAllBelow(Trails, true);
    }

    static void Stop(ParticleSystem system)
    {
        system.Emits = false;
        system.Stop(false, true);
    }

    static void Stop(TrailRenderer trail)
    {
        trail.IsEmitting = false;
        trail.Clear();
    }

    public void StopForTransition()
    {
        if (Particles.Count == 0) Collect();
        // On a second stop nothing plays any more; clearing the sets then would lose what has to
        // be restarted.
        if (!IsStoppedForTransition)
        {
            _wasPlaying.Clear();
            _wasEmitting.Clear();
        }
        IsStoppedForTransition = true;
        foreach (var system in Particles)
        {
            if (!system.IsAlive()) continue;
            if (system.IsPlaying) _wasPlaying.Add(system);
            Stop(system);
        }
        foreach (var trail in Trails)
        {
            if (!trail.IsAlive()) continue;
            if (trail.IsEmitting) _wasEmitting.Add(trail);
            Stop(trail);
        }
    }

    void Resume()
    {
        IsStoppedForTransition = false;
        foreach (var system in Particles)
        {
            if (!system.IsAlive()) continue;
            system.Emits = true;
            if (_wasPlaying.Contains(system)) system.Play(false);
        }
        foreach (var trail in Trails)
        {
            if (!trail.IsAlive()) continue;
            // Cleared before it emits again, so that no streak joins the old place to the new one.
            trail.Clear();
            if (_wasEmitting.Contains(trail)) trail.IsEmitting = true;
        }
        _wasPlaying.Clear();
        _wasEmitting.Clear();
    }

    public void ResumeAfterTransition()
    {
        // While a wait is pending, Settle does this when its frames are over.
        if (_settleHold == null) Resume();
    }

    void CancelHold()
    {
        _settleHold?.Stop();
        _settleHold = null;
    }

    public void OnMapStartLoading()
    {
        // A wait still running would otherwise resume the effects in the middle of loading.
        CancelHold();
        StopForTransition();
    }

    public void OnMapEndLoading() => ResumeAfterTransition();

    /// <summary>Waits until an entity that was just moved has settled.</summary>
    public void HoldUntilSettled()
    {
        // A stop without a wait comes from a map change, whose end resumes it. If a wait is
        // already running, it starts over with two full frames.
        if (!IsRunning || IsStoppedForTransition && _settleHold == null) return;
        StopForTransition();
        // Systems that play on start count as playing even if they had not begun when they were
        // stopped, so Resume starts them too.
        foreach (var system in Particles)
            if (system.IsAlive() && system.PlaysOnStart) _wasPlaying.Add(system);
        CancelHold();
        _settleHold = Run(Settle());
    }

    IEnumerator<Wait> Settle()
    {
        yield return Wait.NextFrame;
        yield return Wait.NextFrame;
        // Reset before resuming, as ResumeAfterTransition does nothing while this is set.
        _settleHold = null;
        Resume();
    }

    /// <summary>Stops everything for good.</summary>
    public void DisableAll()
    {
        CancelHold();
        // Collected anew to include effects added since the last time and to drop destroyed ones,
        // because the loops below do not check for them.
        Collect();
        foreach (var system in Particles) Stop(system);
        foreach (var trail in Trails) Stop(trail);
    }
}

/// <summary>Marks a figure whose own animator is to be kept.</summary>
[ForArchives]
public sealed class PROP_NoOverrideAnimations : Component;
