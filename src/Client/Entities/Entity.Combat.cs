using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Entities;

// Its targets, damage and death.
public abstract partial class Entity
{
    const float FadeTime = 0.3f, DeathFadeAfter = 3, LongestOwedDeath = 4;

    Dictionary<SpriteRenderer, float>? originalAlphas;
    Dictionary<CanvasGroup, float>? originalCanvasAlphas;
    /// <summary>How many times it has died, or was about to.</summary>
    internal int falls;

    /// <summary>Blocks its skills, except those that the exception lists, counted from 1.</summary>
    public bool isSkillBlocked;
    public string? slotException;
    /// <summary>The server has reported its death, but the hits that led to it have not been shown yet.</summary>
    public bool hasDied;
    /// <summary>Whether it is dead, or will be as soon as the last blow has been shown.</summary>
    public bool IsDefeated => hasDied || currentState == State.Dead;
    public int deathHP = -1;
    public Vector3? deathPosition;
    /// <summary>It is already fading out.</summary>
    public bool killEvent;

    public bool isCharging => walk is { isCharging: true } || moveUpdater is { isCharging: true };

    /// <summary>Ends what skills have blocked.</summary>
    public void SoftResetCombatStates() => ResetCombatStates(false);

    /// <summary>Also drops results that skills still wait for. The time for the next step of a skill goes on elsewhere.</summary>
    public void ResetCombatStates(bool wholly = true)
    {
        fighter.Release(wholly);
        (isSkillBlocked, isDirectionBlocked, isMovementBlocked, slotException) = (false, false, false, null);
    }

    /// <summary>Removes its figure, and the player's target if it was this one.</summary>
    void LeaveFight()
    {
        if (!isMainPlayer) mainPlayer?.targetDead(this);
        fighter.Vanish();
        figure.Vanish();
        Vanishing.Raise(this);
    }

    /// <summary>The living enemy that it fights.</summary>
    public Entity? Foe => currentState == State.Combat && target is { isHostile: true, currentState: not State.Dead } enemy ? enemy : null;

    /// <summary>Changes the target and marks it.</summary>
    public void setTarget(Entity? t)
    {
        if (t == null || !t.getGameObject().IsAlive() || t == target || isMainPlayer && t.isMainPlayer) return;
        target = t;
        if (isMainPlayer && target == t) t.changeTarget();
    }

    void changeTarget() => eGO.OrNull()?.Get<Targetable>()?.newTarget();

    /// <summary>Drops a target that has died; without an argument, the present one.</summary>
    public void targetDead(Entity? dead)
    {
        if (isMainPlayer) fighter.AbortChargeOnTargetDeath(dead);
        if (dead != null && dead == target) target = null;
    }

    public void targetDead() => targetDead(target);

    /// <summary>A hit has been shown. Damage never raises the health, and what the server has told since counts more.</summary>
    internal void damageReceived(int damage, int left, long told)
    {
        TakeHP(left, told);
        if (damage <= 0 || HP >= newestHP) ShownHP = newestHP;
    }

    /// <summary>Lets it die as soon as the damage that led to it has been shown; after some seconds in any case.</summary>
    public void AwaitDeath(int hp)
    {
        if (currentState == State.Dead) return;
        if (isMainPlayer && !hasDied) fighter.Lower();
        (hasDied, deathHP) = (true, hp);
        int fall = ++falls;
        Core.Timer.Main?.addTimerEvent(LongestOwedDeath, () =>
        {
            if (fall != falls || !hasDied || currentState == State.Dead) return;
            damageTickets = 0;
            Die(deathHP);
        });
    }

    /// <summary>Dies now.</summary>
    /// <param name="hp">The health that is left; -1 for what it has.</param>
    public void Die(int hp)
    {
        if (currentState == State.Dead) return;
        DeathStarted.Raise(this);
        if (hp != -1) HP = hp;
        currentState = State.Dead;
        (isStunned, isRooted, hasDied) = (false, false, false);
        ClearAuraOpacity();
        ClearAuras();
        StopWalking();
        mainPlayer?.targetDead(this);
        int fall = ++falls;
        fighter.Fall();
        if (isMainPlayer)
        {
            SoftResetCombatStates();
            showRespawnUI();
        }
        else if (!eGO.IsAlive()) return;
        (this as Monster)?.OnFallen();
        Core.Timer.Main?.addTimerEvent(DeathFadeAfter, () =>
        {
            if (fall == falls) deathFade();
        });
    }

    /// <summary>Opens the window for the dead player's respawn, unless it is open.</summary>
    public static void showRespawnUI()
    {
        if (Landmarks.HudArea is { } area && area.Find("UIRespawn(Clone)") == null) Templates.Make("UI/UIRespawn", area.Transform);
    }

    /// <summary>Removes a dead monster after it has lain there long enough.</summary>
    public void deathFade()
    {
        if (currentState != State.Dead) return;
        if (this is not Monster monster)
        {
            targetDead();
            Killed.Raise(this);
            return;
        }
        if (!inSameFrame())
        {
            if (monster.monMapID < 0) monster.Vanish();
            return;
        }
        if (killEvent) return;
        killEvent = true;
        StartFadeOut(monster);
    }

    void StartFadeOut(Monster monster)
    {
        if (eGO.IsAlive() && Core.Timer.Main is { } timer) timer.Run(FadeOut(monster));
        else Killed.Raise(this);
    }

    IEnumerator<Wait> FadeOut(Monster monster)
    {
        for (float elapsed = 0; elapsed < FadeTime; elapsed += Host.Current.Clock.Delta)
        {
            if (!eGO.IsAlive()) yield break;
            if (currentState != State.Dead)
            {
                resetAlpha();
                yield break;
            }
            setAlpha(1 - elapsed / FadeTime, true);
            yield return Wait.NextFrame;
        }
        if (currentState == State.Dead)
        {
            setAlpha(0, false);
            setActive(false);
            targetDead();
            Killed.Raise(this);
            if (monster.monMapID < 0)
            {
                monster.Vanish();
                yield break;
            }
        }
        resetAlpha();
    }

    /// <summary>Makes the whole figure transparent.</summary>
    /// <param name="alpha">The new opacity.</param>
    /// <param name="mult">Whether it is multiplied with the opacity of each part, instead of replacing it.</param>
    public void setAlpha(float alpha, bool mult)
    {
        if (!eGO.IsAlive() || !inSameFrame()) return;
        var sprites = new List<SpriteRenderer>();
        var groups = new List<CanvasGroup>();
        eGO.GetAllBelow(sprites, true);
        eGO.GetAllBelow(groups, true);
        originalAlphas ??= [];
        originalCanvasAlphas ??= [];
        PruneDeadKeys(originalAlphas);
        PruneDeadKeys(originalCanvasAlphas);
        foreach (var sprite in sprites)
        {
            originalAlphas.TryAdd(sprite, sprite.Color.A);
            sprite.Color = sprite.Color with { A = mult ? originalAlphas[sprite] * alpha : alpha };
        }
        foreach (var group in groups)
        {
            originalCanvasAlphas.TryAdd(group, group.Alpha);
            group.Alpha = mult ? originalCanvasAlphas[group] * alpha : alpha;
        }
    }

    /// <summary>Restores the opacity that it had before it faded.</summary>
    public void resetAlpha()
    {
        if (!eGO.IsAlive() || !inSameFrame()) return;
        foreach (var (sprite, alpha) in originalAlphas ?? [])
            if (sprite.IsAlive()) sprite.Color = sprite.Color with { A = alpha };
        foreach (var (group, alpha) in originalCanvasAlphas ?? [])
            if (group.IsAlive()) group.Alpha = alpha;
        (originalAlphas, originalCanvasAlphas) = (null, null);
    }

    static void PruneDeadKeys<T>(Dictionary<T, float> all) where T : Lifetime
    {
        foreach (var key in all.Keys)
            if (key.IsDead) all.Remove(key);
    }

    /// <summary>The player leaves the cell: everything there that is still pending is dropped.</summary>
    public void onLeavingFrame()
    {
        if (isMainPlayer) damageTickets = 0;
        fighter.LeaveFrame();
        if (!isMainPlayer) LeavingScene();
        else if (hasDied) Die(deathHP);
    }
}
