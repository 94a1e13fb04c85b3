using Everglow.Audio;
using Everglow.Engine.Animation;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Fight;

/// <summary>Turns the cues of a state and the marks of its clip into events of the game.</summary>
sealed class OnAnimationExit(AnimationEvents relay) : IStateListener
{
    static Comparison<BaseTime> ByTime { get; } = static (a, b) => a.time.CompareTo(b.time);

    readonly List<float> hits = [], spells = [];
    List<ParticleTime>? particles;
    List<SoundTime>? sounds;
    BoxTime? box;
    RestrictionReleaseTime? blockEnd;
    float? deathTime, interruptTime;

    Entity? caster;
    int nextHit, nextSpell, nextParticle, nextSound;
    bool isRest;

    EntityAnimationControl? Control => relay.boundEntityAnim.OrNull();

    public void Entered(in StateInfo state)
    {
        Forget();
        var control = Control;
        caster = control?.character;
        isRest = control?.IsRestState(state.Name) == true;
        control?.animationEntered(state.Name);
        if (CueSheet.Find(control) is { } sheet) TakeCues(sheet, state.Name);
        ReadMarks(state.Clip);
        hits.Sort();
    }

    void Forget()
    {
        hits.Clear();
        spells.Clear();
        particles = null;
        sounds = null;
        box = null;
        blockEnd = null;
        deathTime = null;
        interruptTime = null;
        nextHit = nextSpell = nextParticle = nextSound = 0;
    }

    void TakeCues(CueSheet sheet, string state)
    {
        if (sheet.Take(state) is { } cues)
        {
            hits.AddRange(cues.Hits);
            particles = cues.Particles;
            particles.Sort(ByTime);
            sounds = cues.Sounds;
            sounds.Sort(ByTime);
            box = cues.Box;
            blockEnd = cues.BlockEnd;
            interruptTime = cues.Interrupt;
        }
        if (!isRest) return;
        sheet.Rest.SpawnIdleParticles(state, particles);
        particles = null;
    }

    void ReadMarks(Clip? clip)
    {
        for (int i = 0; i < clip?.Marks.Count; i++)      // a foreach would make garbage
        {
            var mark = clip.Marks[i];
            float at = mark.Time / clip.Length;
            switch (mark.Name)
            {
                case "HitEvent": hits.Add(at); break;
                case "ShowSpellGraphic": spells.Add(at); break;
                case "deathFade": deathTime = at; break;
                case "AnimationInterruptable": interruptTime = MathF.Min(interruptTime ?? at, at); break;
            }
        }
    }

    /// <summary>At most one effect, one hit and one spell in a frame, but all sounds that are due.</summary>
    public void Updated(in StateInfo state)
    {
        float now = state.Share;
        var control = Control;
        if (nextParticle < particles?.Count && now >= particles[nextParticle].time)
            NodeParticle.SpawnParticles(particles[nextParticle++], caster);
        if (blockEnd is { releaseMode: RestrictionReleaseMode.AtTime } block && now >= block.time && EndBlock(control, block))
            blockEnd = null;
        if (IsNextDue(hits, ref nextHit, now)) control?.HitEvent();
        if (IsNextDue(spells, ref nextSpell, now)) control?.CastEvent();
        if (box is { } tested && now >= tested.time)
        {
            box = null;
            Answer(tested);
            if (control?.currentAnimation is HitboxRegisterAnimation waiting) waiting.inputSent = true;
        }
        while (nextSound < sounds?.Count && now >= sounds[nextSound].time) Play(sounds[nextSound++]);
        if (now >= deathTime)
        {
            deathTime = null;
            control?.DeathFade();
        }
        if (now >= interruptTime)
        {
            interruptTime = null;
            control?.animationInterruptable(state.Name);
        }
    }

    static bool IsNextDue(List<float> times, ref int next, float now)
    {
        if (next >= times.Count || now < times[next]) return false;
        next++;
        return true;
    }

    public void Left(in StateInfo state)
    {
        var control = Control;
        if (blockEnd is { releaseMode: RestrictionReleaseMode.OnExit } block) EndBlock(control, block);
        blockEnd = null;
        if (isRest) CueSheet.Find(control)?.Rest.ClearPersistentIdleParticles(state.Name);
        Updated(state);
        control?.animationDone(state.Name);
    }

    /// <returns>False while a held skill keeps the block.</returns>
    static bool EndBlock(EntityAnimationControl? control, RestrictionReleaseTime block)
    {
        var sheet = CueSheet.Find(control);
        if (sheet?.LoopHoldsLock(block.animationKey) == true) return false;
        sheet?.Release(block);
        return true;
    }

    void Play(SoundTime cue)
    {
        if (Entity.mainPlayer?.eGO.OrNull() is not { } ear) return;
        var source = caster?.eGO.OrNull() ?? ear;
        AudioManager.PlayPanned(source.Transform, ear.Transform, source == ear ? SFXType.Me : SFXType.NotMe, cue.sound, null,
            MixerTrack.TagType.NONE, cue.minPitch, cue.maxPitch);
    }

    /// <summary>Tells the server which targets the hitbox touches now.</summary>
    static void Answer(BoxTime box)
    {
        List<string> answer = [box.Slot, box.ContextId, "AnimationHitbox"];
        NodeHitbox.AddTargets(answer, box.X, box.Y, box.Width, box.Height, null, Entity.mainPlayer);
        CombatPlayer.Instance?.SendNodeInput(new(answer));
    }
}
