/*
 * Repeats a burst at a random point around this object for as long as the component is enabled.
 * OnEnabled readies the particle system and starts the Repeat routine, which alternates between
 * waiting and PlayVFX. PlayVFX picks one place and hands it to the particles, the template copy
 * and the audio in turn, and a part whose reference is missing is passed over. Copies stay in
 * spawnedVFX until their own End routine destroys them, or until OnDisabled destroys those that
 * are left.
 */
using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Plays effects and sounds of scenery every few seconds, each time at another place nearby.</summary>
[ForArchives]
public sealed class ScenarioVFXPlayer : Component
{
    public enum AreaType { Circle, Square }
    public enum ParticleEmissionType { Play, Emmit }
    public enum ClipPlayMode { PlayRandom, PlaySequence }

    /// <summary>A sound, and how many seconds it waits.</summary>
    [ForArchives]
    public sealed class AudioClipData
    {
        /// <summary>
        /// Read only while randomizeTime is off; otherwise the wait is drawn from minTime to
        /// maxTime.
        /// </summary>
        public float delay;
        public bool randomizeTime = true;
        public float minTime = 2, maxTime = 4;
        public Sound? audioClip;
    }

    const float MinimumInterval = 0.05f, FallbackVFXLifetime = 5;

    /// <summary>Whether the first one comes at once.</summary>
    public bool playOnStart;
    public bool randomizeTime = true;
    /// <summary>Seconds from one to the next: exactly so many, or a random number.</summary>
    public float repeatTime = 3, minTime = 2, maxTime = 4;
    public AreaType areaType;
    /// <summary>The radius of a circle.</summary>
    public float areaSize = 3;
    /// <summary>
    /// The full width, centred on this object, so 4 reaches 2 units to each side. Unused for a
    /// circle, as areaSize is for a rectangle.
    /// </summary>
    [FormerName("minRange")] public float rectangleWidth = 4;
    [FormerName("maxRange")] public float rectangleHeight = 2;
    public bool playAudio;
    public ClipPlayMode clipPlayMode;
    [PlayableChannel] public SoundChannel audioChannel = SoundChannel.SFX;
    public List<AudioClipData> audioClipData = [];
    /// <summary>Moved to each place, and played there.</summary>
    public ParticleSystem? particleSystem;
    public ParticleEmissionType particleEmissionType;
    public bool randomizeEmissionCount;
    public int emissionCount = 10, minEmissionCount = 5, maxEmissionCount = 15;
    /// <summary>Made anew at each place.</summary>
    public Template? vfxPrefab;
    /// <summary>Heard when there is no clip to play.</summary>
    public ActionScript? audioPlayerAS;

    readonly List<SceneObject> spawnedVFX = [];

    protected override void OnEnabled()
    {
        PrepareParticleSystem();
        Run(Repeat());
    }

    void PrepareParticleSystem()
    {
        if (!particleSystem.IsAlive()) return;
        particleSystem.Clear();
        // With Emmit the system is started once here, because PlayParticleSystem then only adds
        // particles to it. With Play it stays idle until the first burst starts it.
        if (particleEmissionType == ParticleEmissionType.Emmit) particleSystem.Play();
    }

    protected override void OnDisabled()
    {
        // Comes before ClearParticles, so that no End routine is left waiting for a copy that is
        // about to be destroyed. Sounds still waiting for their delay are dropped too.
        StopRoutines();
        ClearParticles();
    }

    void ClearParticles()
    {
        particleSystem.OrNull()?.Stop(true, true);
        foreach (var it in spawnedVFX) it.Destroy();
        spawnedVFX.Clear();
    }

    IEnumerator<Wait> Repeat()
    {
        if (playOnStart) PlayVFX();
        while (true)
        {
            // The interval is drawn again on each round. Without playOnStart the first burst also
            // waits for one.
            yield return Wait.Seconds(NextInterval());
            PlayVFX();
        }
    }

    /// <summary>
    /// The lower limit keeps Repeat from firing without a pause: a repeatTime of 0 still waits 0.05
    /// seconds.
    /// </summary>
    float NextInterval() => MathF.Max(randomizeTime ? Chance.Between(minTime, maxTime) : repeatTime, MinimumInterval);

    /// <summary>Plays everything once, at one place.</summary>
    [Bindable]
    public void PlayVFX()
    {
        // Bound callers can get here at any time, not just Repeat, so a component that is not
        // running ignores them.
        if (!IsRunning) return;
        var place = GetRandomPointInArea();
        PlayParticleSystem(place);
        SpawnVFXPrefab(place);
        PlayAudio(place);
    }

    Vector3 GetRandomPointInArea()
    {
        bool isCircle = areaType == AreaType.Circle;
        var aside = isCircle ? Chance.InCircle() * areaSize : RandomPointInRectangle(rectangleWidth, rectangleHeight);
        // The offset is added in world space, so turning or scaling this object does not turn or
        // scale the area. Its depth is kept.
        return Transform.WorldPosition + new Vector3(aside, 0);
    }

    static Vector2 RandomPointInRectangle(float width, float height) =>
        new(Chance.Between(-0.5f, 0.5f) * width, Chance.Between(-0.5f, 0.5f) * height);

    void PlayParticleSystem(Vector3 place)
    {
        if (!particleSystem.IsAlive()) return;
        particleSystem.Transform.WorldPosition = place;
        if (particleEmissionType == ParticleEmissionType.Play) particleSystem.Play();
        else particleSystem.Emit(NextEmissionCount());
    }

    /// <summary>
    /// The upper bound of Next is exclusive, hence the 1: 5 and 15 give 5 to 15, both included.
    /// Next throws if the minimum is more than one above the maximum.
    /// </summary>
    int NextEmissionCount() => randomizeEmissionCount ? Random.Shared.Next(minEmissionCount, maxEmissionCount + 1) : emissionCount;

    void SpawnVFXPrefab(Vector3 place)
    {
        if (vfxPrefab == null) return;
        var it = vfxPrefab.Instantiate(Transform);
        it.Transform.WorldPosition = place;
        // The copy is a child of this object and would otherwise take over its turn.
        it.Transform.WorldTurn = 0;
        var system = it.GetBelow<ParticleSystem>(true);
        system?.Play();
        spawnedVFX.Add(it);
        // Each copy gets its own routine, so several can be alive at once when the interval is
        // shorter than their lifetime.
        Run(End(it, GetVFXLifetime(system)));
    }

    /// <summary>
    /// Particles emitted at the very end of Duration still need time to live, so Lifetime.Y is
    /// added: 2 and 1.5 keep the copy for 3.5 seconds. Without a particle system it stays for 5.
    /// </summary>
    static float GetVFXLifetime(ParticleSystem? system) => system == null ? FallbackVFXLifetime : system.Duration + system.Lifetime.Y;

    IEnumerator<Wait> End(SceneObject it, float lifetime)
    {
        yield return Wait.Seconds(lifetime);
        spawnedVFX.Remove(it);
        it.Destroy();
    }

    void PlayAudio(Vector3 place)
    {
        // The action is only the fallback: it starts when TryPlayClipData finds no entry with a
        // clip. It is given the place, while clips are requested without one.
        if (playAudio && !TryPlayClipData()) audioPlayerAS.OrNull()?.StartActionAt(place);
    }

    bool TryPlayClipData()
    {
        // Entries without a clip are dropped before the draw, so a random pick cannot land on
        // silence.
        var audible = audioClipData.FindAll(static it => it.audioClip != null);
        if (audible.Count == 0) return false;
        // PlaySequence starts all waits at the same moment and does not wait for one clip to end
        // before the next. Fixed delays of 0, 1 and 3 are heard 0, 1 and 3 seconds after the
        // burst.
        if (clipPlayMode == ClipPlayMode.PlayRandom) Run(PlayClipAfterDelay(audible[Random.Shared.Next(audible.Count)]));
        else foreach (var it in audible) Run(PlayClipAfterDelay(it));
        return true;
    }

    IEnumerator<Wait> PlayClipAfterDelay(AudioClipData it)
    {
        float wait = it.randomizeTime ? Chance.Between(it.minTime, it.maxTime) : it.delay;
        if (wait > 0) yield return Wait.Seconds(wait);
        AudioManager.Play(SoundRequest.For(it.audioClip, audioChannel));
    }
}
