using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>Plays an animation on an object, an NPC or the player.</summary>
[ForArchives]
public sealed class AS_PlayAnimation : ActionScript
{
    const float LongestLoad = 10;

    /// <summary>The animated object; without one it is that of the step.</summary>
    public Animator? myAnimator;
    [FormerName("animationName")] public string animationStateName = "";
    public float speed = 1, delaySeconds;
    public bool animatePlayerInstead;
    /// <summary>Whether somebody who plays it already begins again.</summary>
    public bool playerRestartsCurrentAnimation;
    /// <summary>The NPC, or -1.</summary>
    public int npcMapID = -1;
    public bool useRandomStartTime, useCustomStartTime;
    public float customStartTime;
    Routine? pendingPlay;

    bool animateNPC => !animatePlayerInstead && npcMapID >= 0;
    Entity? Npc => Area.currentArea?.getMonsterByMonMapID(npcMapID);
    /// <summary>Whether the NPC is there, but not seen yet.</summary>
    bool isNpcLoading => animateNPC && Npc is { } npc && !npc.animation.IsAlive();
    float? StartTime => useRandomStartTime ? Random.Shared.NextSingle() : useCustomStartTime ? Num.Clamp01(customStartTime) : null;

    public override string CustomInspectorName() =>
        $"{(animatePlayerInstead ? "PLAYER emote" : animateNPC ? $"NPC {npcMapID} emote" : "Play Animation")} ({animationStateName})";

    public override void StartAction()
    {
        if (!animatePlayerInstead && !animateNPC && AnimatorNotFound()) return;
        pendingPlay?.Stop();
        if (delaySeconds > 0 || isNpcLoading) pendingPlay = Run(PlayAfterDelay());
        else PlayNow();
    }

    IEnumerator<Wait> PlayAfterDelay()
    {
        yield return Wait.Seconds(delaySeconds);
        float latest = Clock.Now + LongestLoad;
        yield return Wait.Until(() => !isNpcLoading || Clock.Now > latest);
        PlayNow();
    }

    bool AnimatorNotFound()
    {
        myAnimator = myAnimator.OrNull() ?? Object.Get<Animator>();
        if (myAnimator == null) Log.Warning($"No Animator found or assigned to {Object.Name}'s ActionScript AS_PlayAnimation");
        return myAnimator == null;
    }

    void PlayNow()
    {
        if (animatePlayerInstead) TryPlayOnEntity(Entity.mainPlayer);
        else if (animateNPC) TryPlayOnEntity(Npc);
        else if (!AnimatorNotFound() && myAnimator!.Has(animationStateName))
        {
            myAnimator.Speed = speed;
            myAnimator.Play(animationStateName, StartTime);
        }
    }

    void TryPlayOnEntity(Entity? it)
    {
        if (it?.animation.OrNull() is not { } control)
            Log.Warning($"{Object.Name} AS_PlayAnimation: no entity found to play '{animationStateName}' on.");
        else if (it.isInCombat)
            Log.Warning($"{Object.Name} AS_PlayAnimation: tried to play '{animationStateName}' on {it.Name} but they are in combat (or "
                + "combat animations are pending).");
        else if (it.currentState == Entity.State.Dead) return;
        else if (!control.hasAnimation(animationStateName))
            Log.Warning($"{Object.Name} called an animation. But {it.Name} does not have animation state: {animationStateName}");
        else if (playerRestartsCurrentAnimation || !control.IsAnimationPlaying(animationStateName))
            control.PlayEmote(animationStateName, speed, StartTime ?? 0);
    }
}

/// <summary>Leads on when an animation that plays has ended.</summary>
[ForArchives]
public class AS_OnAnimationEnded : ActionScriptWithEndActions
{
    const float Usual = 0.98f;

    public Animator? animator;
    public string animationName = "";
    /// <summary>The share of the animation after which it counts as ended.</summary>
    public float offset = Usual;
    /// <summary>Kept for content only: there is one layer.</summary>
    public int layer;
    public SceneObject? gotoActionState;

    public override void StartAction()
    {
        if (offset > 1) offset = Usual;
        isRunning = true;
    }

    protected override void OnUpdate()
    {
        if (!isRunning || !animator.IsAlive() || animator.Current is var state && (state.Name != animationName || state.Share < offset))
            return;
        isRunning = false;
        if (gotoActionState.IsAlive()) Object.GetAbove<ActionStateManager>(true)?.ChangeActionState(gotoActionState);
        EndAction();
    }
}

/// <summary>The same, as older maps call it.</summary>
[ForArchives]
public sealed class AS_OnAnimationFinished : AS_OnAnimationEnded;

/// <summary>Changes how much an animation shows.</summary>
[ForArchives]
public sealed class AS_Set_Animator_Layer_Weight : ActionScript
{
    public Animator? animator;
    /// <summary>Kept for content only: there is one layer.</summary>
    public int layerIndex;
    public float weight;

    public override void StartAction()
    {
        animator = animator.OrNull() ?? myGameObject.OrNull()?.GetBelow<Animator>(true);
        if (animator != null) animator.LayerWeight = weight;
    }
}

/// <summary>Changes values of a sprite's material over time, such as how far it has dissolved.</summary>
[ForArchives]
public sealed class AS_AnimateSpriteShaderFloats_withEndActions : ActionScriptWithEndActions
{
    [ForArchives]
    public sealed class ShaderFloatAnimation
    {
        public string shaderPropertyName = "_DissolveAmount";
        public float startValue, endValue = 1, duration = 1;

        internal float At(float time) => duration <= 0 ? endValue : Num.Lerp(startValue, endValue, time / duration);
    }

    public SpriteRenderer? targetSpriteRenderer;
    public bool autoFindRenderer = true;
    public List<ShaderFloatAnimation> shaderFloatAnimations = [];
    public bool useUnscaledTime;
    /// <summary>Whether the sprite gets a material of its own; otherwise the values lie over the shared one.</summary>
    public bool modifyMaterialDirectly = true;
    Routine? runningCoroutine;

    public override string CustomInspectorName() => shaderFloatAnimations switch
    {
        [var only] => $"Sprite Shader {only.shaderPropertyName}: {only.startValue} → {only.endValue}",
        { Count: > 1 } all => $"Sprite Shader Floats x{all.Count}",
        _ => "Sprite Shader Floats: None",
    };

    public override void StartAction()
    {
        if (autoFindRenderer) targetSpriteRenderer = targetSpriteRenderer.OrNull() ?? Object.Get<SpriteRenderer>();
        if (FindFault() is { } fault)
        {
            Log.Warning($"{Object.Name}: {fault}");
            EndAction();
            return;
        }
        foreach (var one in shaderFloatAnimations)
            if (targetSpriteRenderer!.Material is { } material && !material.Has(one.shaderPropertyName))
                Log.Warning($"{Object.Name}: Material '{material.Shader}' does not have shader property '{one.shaderPropertyName}'. "
                    + "Try checking the exact internal shader property name.");
        runningCoroutine?.Stop();
        runningCoroutine = Run(AnimateShaderFloats());
    }

    string? FindFault()
    {
        if (!targetSpriteRenderer.IsAlive()) return "No SpriteRenderer found.";
        if (shaderFloatAnimations is not { Count: > 0 }) return "No shader float animations assigned.";
        int nameless = shaderFloatAnimations.FindIndex(static one => string.IsNullOrEmpty(one.shaderPropertyName));
        return nameless < 0 ? null : $"Shader property name is empty at index {nameless}.";
    }

    IEnumerator<Wait> AnimateShaderFloats()
    {
        float longest = shaderFloatAnimations.Max(static one => one.duration);
        Show(0);
        for (float timer = 0; timer < longest;)
        {
            timer += useUnscaledTime ? Clock.UnscaledDelta : Clock.Delta;
            Show(timer);
            yield return Wait.NextFrame;
        }
        foreach (var one in shaderFloatAnimations) SetShaderFloat(one.shaderPropertyName, one.endValue);
        EndAction();
    }

    void Show(float time)
    {
        foreach (var one in shaderFloatAnimations) SetShaderFloat(one.shaderPropertyName, one.At(time));
    }

    void SetShaderFloat(string name, float value)
    {
        if (!targetSpriteRenderer.IsAlive()) return;
        if (modifyMaterialDirectly) targetSpriteRenderer.OwnMaterial().Set(name, value);
        else targetSpriteRenderer.Override(name, value);
    }
}
