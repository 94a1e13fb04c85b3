using Everglow.Audio;
using Everglow.Engine.Animation;
using Everglow.Entities;
using Everglow.Fight;

namespace Everglow.Figures;

/// <summary>Turns what waits for a state, and what its clip marks, into moments of the game.</summary>
sealed class OnAnimationExit(AnimationEvents relay)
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

    public void Enter(in StateInfo state)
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
            if (EntityAnimationControl.GetQueued(control.queuedHit, state) is { } hits)
                foreach (var hit in hits) listHit.Add(hit.time);
            listParticles = EntityAnimationControl.GetQueued(control.queuedParticles, state);
            listParticles?.Sort(ByTime);
            listSound = EntityAnimationControl.GetQueued(control.queuedSound, state);
            listSound?.Sort(ByTime);
            btRestriction = EntityAnimationControl.GetQueued(control.queuedRestriction, state);
            listBox = EntityAnimationControl.GetQueued(control.queuedBox, state);
            interruptTime = control.GetInterruptTime(state);
            wasIdleState = control.IsRestState(state.Name);
            if (wasIdleState)
            {
                control.SpawnIdleParticles(state.Name, listParticles);
                listParticles = null;
            }
        }
        ReadMarks(state.Clip);
        listHit.Sort();
    }

    void ReadMarks(Clip? clip)
    {
        for (int i = 0; i < clip?.Marks.Count; i++)      // without the garbage of a foreach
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

    /// <summary>One effect, one blow and one spell in a frame; all sounds that are due.</summary>
    public void Update(in StateInfo state)
    {
        float now = state.Share;
        var control = relay.boundEntityAnim.OrNull();
        if (pIndex < listParticles?.Count && now >= listParticles[pIndex].time) EntityAnimationControl.SpawnParticles(listParticles[pIndex++], particleCaster);
        if (btRestriction is { releaseMode: RestrictionReleaseMode.AtTime } block && now >= block.time && control?.LoopHoldsLock(block.animationKey) != true)
        {
            Release(control, block);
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

    public void Leave(in StateInfo state)
    {
        var control = relay.boundEntityAnim.OrNull();
        if (btRestriction is { releaseMode: RestrictionReleaseMode.OnExit } block && control?.LoopHoldsLock(block.animationKey) != true) Release(control, block);
        btRestriction = null;
        if (wasIdleState) control?.ClearPersistentIdleParticles(state.Name);
        Update(state);
        control?.animationDone(state.Name);
    }

    static void Release(EntityAnimationControl? control, RestrictionReleaseTime block)
    {
        if (control == null || control.activeRestrictionAnimation != block.animationKey) return;
        control.ReleaseBlocks();
        control.ClearRestrictionTracking();
    }

    void Play(SoundTime cue)
    {
        if (Entity.mainPlayer?.eGO.OrNull() is not { } ear) return;
        var source = particleCaster?.eGO.OrNull() ?? ear;
        AudioManager.PlayPanned(source.Transform, ear.Transform, source == ear ? SFXType.Me : SFXType.NotMe, cue.sound, null, MixerTrack.TagType.NONE, cue.minPitch, cue.maxPitch);
    }

    /// <summary>Tells the server whom the blow touched.</summary>
    static void AnswerBox(BoxTime box)
    {
        List<string> answer = [box.Slot, box.ContextId, "AnimationHitbox"];
        NodeHitbox.AddTargets(answer, box.X, box.Y, box.Width, box.Height, null, Entity.mainPlayer);
        CombatPlayer.Instance?.SendNodeInput(new(answer));
    }
}
