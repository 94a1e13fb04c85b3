using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Entities;

// Whom it fights, and how it falls.
public abstract partial class Entity
{
    const float FadeTime = 0.3f, DeathFadeAfter = 3;

    Dictionary<SpriteRenderer, float>? originalAlphas;
    Dictionary<CanvasGroup, float>? originalCanvasAlphas;
    /// <summary>How often it has fallen, or was about to.</summary>
    internal int falls;

    /// <summary>Skills that it can't use, but for those named from 1 in the exception.</summary>
    public bool isSkillBlocked;
    public string? slotException;
    /// <summary>The server has reported its death, and the blows that led to it are still to be seen.</summary>
    public bool hasDied;
    public int deathHP = -1;
    public Vector3? deathPosition;
    /// <summary>It fades away already.</summary>
    public bool killEvent;

    public bool isCharging => walk is { isCharging: true } || moveUpdater is { isCharging: true };

    /// <summary>Takes away what skills have tied it with.</summary>
    public void SoftResetCombatStates() => ResetCombatStates(false);

    /// <summary>Forgets also what the server still owes to skills. The time for a second step goes on elsewhere.</summary>
    public void ResetCombatStates(bool wholly = true)
    {
        Released.Raise((this, wholly));
        (isSkillBlocked, isDirectionBlocked, isMovementBlocked, slotException) = (false, false, false, null);
    }

    /// <summary>Its figure goes, and the player looks for somebody else.</summary>
    void LeaveFight()
    {
        if (!isMainPlayer) mainPlayer?.targetDead(this);
        Vanishing.Raise(this);
    }

    /// <summary>Targets somebody and shows it.</summary>
    public void setTarget(Entity? t)
    {
        if (t == null || !t.getGameObject().IsAlive() || t == target || isMainPlayer && t.isMainPlayer) return;
        target = t;
        if (isMainPlayer && target == t) t.changeTarget();
    }

    void changeTarget() => eGO.OrNull()?.Get<Targetable>()?.newTarget();

    /// <summary>Lets go of somebody who has fallen, or of its target.</summary>
    public void targetDead(Entity? dead)
    {
        if (isMainPlayer) PlayerLosesTarget.Raise(dead);
        if (dead != null && dead == target) target = null;
    }

    public void targetDead() => targetDead(target);

    /// <summary>A blow has been seen: health goes down by it, and never up.</summary>
    internal void damageReceived(int damage, int left)
    {
        if (damage <= 0 || HP >= left) HP = left;
    }

    /// <summary>Falls now.</summary>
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
        Fell.Raise(this);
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

    /// <summary>Opens the fallen player's way back, unless it is open.</summary>
    public static void showRespawnUI()
    {
        if (Landmarks.HudArea is { } area && area.Find("UIRespawn(Clone)") == null) Templates.Make("UI/UIRespawn", area.Transform);
    }

    /// <summary>Who has lain there long enough goes.</summary>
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

    /// <summary>Makes all of it see-through.</summary>
    /// <param name="alpha">How much is left.</param>
    /// <param name="mult">Of what each part had, else of each part.</param>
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

    /// <summary>Shows it as it was before it faded.</summary>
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

    /// <summary>The player leaves the cell: nothing that happened there waits any longer.</summary>
    public void onLeavingFrame()
    {
        if (isMainPlayer) damageTickets = 0;
        LeftFrame.Raise(this);
        if (!isMainPlayer) RaiseLeaving();
        else if (hasDied) Die(deathHP);
    }
}
