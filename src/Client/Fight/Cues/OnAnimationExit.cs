using Everglow.Audio;
using Everglow.Engine.Animation;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Fight;

/// <summary>Turns the cues of a state and the marks of its clip into events of the game.</summary>
sealed class OnAnimationExit(AnimationEvents relay) : IStateListener
{
    static Comparison<BaseTime> ByTime { get; } = static (a, b) => a.time.CompareTo(b.time);

    readonly List<float> listHit = [], listSpellGraphic = [];
    List<ParticleTime>? listParticles;
    List<SoundTime>? listSound;
    BoxTime? listBox;
    RestrictionReleaseTime? btRestriction;
    float? deathTime, interruptTime;

    Entity? particleCaster;
    int hIndex, sgIndex, pIndex, sIndex;
    /// <summary>The idle state that the figure shows; null if it does something.</summary>
    string? rest;

    EntityAnimationControl? Control => relay.boundEntityAnim.OrNull();

    public void Entered(in StateInfo state)
    {
        Forget();
        var control = Control;
        particleCaster = control?.character;
        rest = control?.RestOf(state.Name);
        control?.animationEntered(state.Name);
        if (CueSheet.Find(control) is { } sheet) TakeCues(sheet, state.Name);
        ReadMarks(state.Clip);
        listHit.Sort();
    }

    void Forget()
    {
        listHit.Clear();
        listSpellGraphic.Clear();
        listParticles = null;
        listSound = null;
        listBox = null;
        btRestriction = null;
        deathTime = null;
        interruptTime = null;
        hIndex = sgIndex = pIndex = sIndex = 0;
    }

    void TakeCues(CueSheet sheet, string state)
    {
        if (sheet.Take(state) is { } cues)
        {
            listHit.AddRange(cues.queuedHit);
            listParticles = cues.queuedParticles;
            listParticles.Sort(ByTime);
            listSound = cues.queuedSound;
            listSound.Sort(ByTime);
            listBox = cues.queuedBox;
            btRestriction = cues.queuedRestriction;
            interruptTime = cues.queuedInterrupt;
        }
        if (rest == null) return;
        sheet.Rest.SpawnIdleParticles(rest, listParticles);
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
        var control = Control;
        if (pIndex < listParticles?.Count && now >= listParticles[pIndex].time)
            NodeParticle.SpawnParticles(listParticles[pIndex++], particleCaster);
        if (btRestriction is { releaseMode: RestrictionReleaseMode.AtTime } block && now >= block.time && EndBlock(control, block))
            btRestriction = null;
        if (IsNextDue(listHit, ref hIndex, now)) control?.DoHitEvent();
        if (IsNextDue(listSpellGraphic, ref sgIndex, now)) control?.DoShowSpellGraphic();
        if (listBox is { } tested && now >= tested.time)
        {
            listBox = null;
            Answer(tested);
            if (control?.currentAnimation is HitboxRegisterAnimation waiting) waiting.inputSent = true;
        }
        while (sIndex < listSound?.Count && now >= listSound[sIndex].time) Play(listSound[sIndex++], particleCaster);
        if (now >= deathTime)
        {
            deathTime = null;
            control?.DoDeathFade();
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
        if (btRestriction is { releaseMode: RestrictionReleaseMode.OnExit } block) EndBlock(control, block);
        btRestriction = null;
        if (rest != null) CueSheet.Find(control)?.Rest.ClearPersistentIdleParticles(rest);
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

    public static void Play(SoundTime cue, Entity? caster)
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
