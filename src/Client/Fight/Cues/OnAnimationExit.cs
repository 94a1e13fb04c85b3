using Everglow.Audio;
using Everglow.Engine.Animation;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Fight;

/// <summary>Turns the cues of a state and the marks of its clip into events of the game.</summary>
sealed class OnAnimationExit(AnimationEvents relay) : IStateListener
{
    readonly List<float> listHit = [], listSpellGraphic = [];
    List<ParticleTime>? listParticles;
    List<SoundTime>? listSound;
    Entity? particleCaster;
    BoxTime? listBox;
    RestrictionReleaseTime? btRestriction;
    float? deathTime, interruptTime;
    int hIndex, pIndex, sIndex, sgIndex;
    bool wasIdleState;

    static Comparison<BaseTime> ByTime { get; } = static (a, b) => a.time.CompareTo(b.time);

    public void Entered(in StateInfo state)
    {
        listHit.Clear();
        listSpellGraphic.Clear();
        (listParticles, listSound, listBox, btRestriction, deathTime, interruptTime) = (null, null, null, null, null, null);
        (hIndex, pIndex, sIndex, sgIndex, wasIdleState) = (0, 0, 0, 0, false);
        var control = relay.boundEntityAnim.OrNull();
        particleCaster = control?.character;
        if (control != null)
        {
            control.animationEntered(state.Name);
            wasIdleState = control.IsRestState(state.Name);
        }
        if (CueSheet.Find(control) is { } cues) TakeCues(cues, state);
        ReadMarks(state.Clip);
        listHit.Sort();
    }

    void TakeCues(CueSheet cues, in StateInfo state)
    {
        if (CueSheet.GetQueued(cues.queuedHit, state) is { } hits)
            foreach (var hit in hits) listHit.Add(hit.time);
        listParticles = CueSheet.GetQueued(cues.queuedParticles, state);
        listParticles?.Sort(ByTime);
        listSound = CueSheet.GetQueued(cues.queuedSound, state);
        listSound?.Sort(ByTime);
        btRestriction = CueSheet.GetQueued(cues.queuedRestriction, state);
        listBox = CueSheet.GetQueued(cues.queuedBox, state);
        interruptTime = cues.GetInterruptTime(state);
        if (!wasIdleState) return;
        cues.Rest.SpawnIdleParticles(state.Name, listParticles);
        listParticles = null;
    }

    void ReadMarks(Clip? clip)
    {
        for (int i = 0; i < clip?.Marks.Count; i++)      // a foreach would make garbage
        {
            var mark = clip.Marks[i];
            float at = mark.Time / clip.Length;
            switch (mark.Name)
            {
                case "HitEvent": listHit.Add(at); break;
                case "ShowSpellGraphic": listSpellGraphic.Add(at); break;
                case "deathFade": deathTime = at; break;
                case "AnimationInterruptable": interruptTime = MathF.Min(interruptTime ?? at, at); break;
            }
        }
    }

    /// <summary>At most one effect, one hit and one spell in a frame, but all sounds that are due.</summary>
    public void Updated(in StateInfo state)
    {
        float now = state.Share;
        var control = relay.boundEntityAnim.OrNull();
        if (pIndex < listParticles?.Count && now >= listParticles[pIndex].time)
            NodeParticle.SpawnParticles(listParticles[pIndex++], particleCaster);
        if (btRestriction is { releaseMode: RestrictionReleaseMode.AtTime } block && now >= block.time
            && CueSheet.Find(control) is var cues && cues?.LoopHoldsLock(block.animationKey) != true)
        {
            cues?.Release(block);
            btRestriction = null;
        }
        if (hIndex < listHit.Count && now >= listHit[hIndex])
        {
            hIndex++;
            control?.HitEvent();
        }
        if (sgIndex < listSpellGraphic.Count && now >= listSpellGraphic[sgIndex])
        {
            sgIndex++;
            control?.CastEvent();
        }
        if (listBox is { } box && now >= box.time)
        {
            listBox = null;
            AnswerBox(box);
            if (control?.currentAnimation is HitboxRegisterAnimation waiting) waiting.inputSent = true;
        }
        while (sIndex < listSound?.Count && now >= listSound[sIndex].time) Play(listSound[sIndex++]);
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

    public void Left(in StateInfo state)
    {
        var control = relay.boundEntityAnim.OrNull();
        if (btRestriction is { releaseMode: RestrictionReleaseMode.OnExit } block && CueSheet.Find(control) is { } cues
            && !cues.LoopHoldsLock(block.animationKey)) cues.Release(block);
        btRestriction = null;
        if (wasIdleState) CueSheet.Find(control)?.Rest.ClearPersistentIdleParticles(state.Name);
        Updated(state);
        control?.animationDone(state.Name);
    }

    void Play(SoundTime cue)
    {
        if (Entity.mainPlayer?.eGO.OrNull() is not { } ear) return;
        var source = particleCaster?.eGO.OrNull() ?? ear;
        AudioManager.PlayPanned(source.Transform, ear.Transform, source == ear ? SFXType.Me : SFXType.NotMe, cue.sound, null,
            MixerTrack.TagType.NONE, cue.minPitch, cue.maxPitch);
    }

    /// <summary>Tells the server which targets the hitbox touched.</summary>
    static void AnswerBox(BoxTime box)
    {
        List<string> answer = [box.Slot, box.ContextId, "AnimationHitbox"];
        NodeHitbox.AddTargets(answer, box.X, box.Y, box.Width, box.Height, null, Entity.mainPlayer);
        CombatPlayer.Instance?.SendNodeInput(new(answer));
    }
}
