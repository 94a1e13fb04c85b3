/*
 * Shows or hides skill effects by switching their renderers and canvases, depending on the caster
 * and on a limited number of slots. Tag attaches the component to an effect; Apply then asks
 * ShouldShow for the rule and ClaimSlot for room, and either restores the effect or hides it. All
 * instances share two counts, one for other players' effects and one for the rest. Refresh applies
 * the rules again to every enabled effect. A freed slot is not passed on at once: a hidden effect
 * gets it at its next Apply.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Settings;

namespace Everglow.Fight;

/// <summary>Decides whether an effect of a skill is drawn: effects of others follow the settings, and the total is limited. A projectile
/// that is not drawn flies and lands all the same.</summary>
public sealed class PlayerSkillFX : Component
{
    public enum Budget { Local, Other }

    public const int LocalBudgetCap = 10;

    static readonly List<PlayerSkillFX> enabled = [];
    static readonly int[] liveCount = new int[2];
    static readonly List<Renderer> drawn = [];
    static readonly List<Canvas> canvases = [];
    [PerVisit] static bool? modeOverride;
    [PerVisit] static Func<Entity, bool>? casterInShot;
    /// <summary>
    /// A slot counts only in the epoch in which it was claimed, so raising this number voids all
    /// slots at once without visiting the effects.
    /// </summary>
    static int budgetEpoch;

    static PlayerSkillFX()
    {
        SettingsManager.ShowOtherSkillsUpdated.Add(OnSettingChanged);
        SettingsManager.SkillEffectsLimitUpdated.Add(OnLimitChanged);
        Visit.AtEnd(ResetBudgets);
    }

    static void OnSettingChanged(bool show)
    {
        // An override decides in place of the setting, so nothing would change while one is set.
        if (modeOverride == null) Refresh();
    }

    static void OnLimitChanged(int index)
    {
        // With the old slots void, Refresh deals them out again in the order of enabled, so under
        // a lower limit the effects at the end of the list are hidden.
        ResetBudgets();
        Refresh();
    }

    readonly List<Renderer> hiddenRenderers = [];
    readonly List<Component> hiddenBehaviours = [];
    Entity? caster;
    Budget heldBudget;
    int slotEpoch = -1;

    bool HoldsSlot => slotEpoch == budgetEpoch;

    /// <summary>Sets the caster of an effect.</summary>
    public static void Tag(SceneObject? effect, Entity? caster)
    {
        // An effect that already has the component keeps its first caster.
        if (effect == null || effect.Get<PlayerSkillFX>() != null) return;
        var tag = effect.Add<PlayerSkillFX>();
        tag.caster = caster;
        // If Add has already enabled the component, Apply ran without a caster and may have taken
        // a Local slot; this run moves it to the right budget.
        tag.Apply();
    }

    static bool IsOtherPlayer(Entity? caster) => caster is { isPlayer: true, isMainPlayer: false };
    static Budget BudgetFor(Entity? caster) => IsOtherPlayer(caster) ? Budget.Other : Budget.Local;
    static int CapFor(Budget budget) => budget == Budget.Other ? SettingsManager.SkillEffectsLimitValue : LocalBudgetCap;

    public static int OtherPlayersLiveCount => liveCount[(int)Budget.Other];
    public static int OtherPlayersAllCount => enabled.Count(static effect => IsOtherPlayer(effect.caster));
    public static int LocalLiveCount => liveCount[(int)Budget.Local];
    public static int LocalAllCount => enabled.Count - OtherPlayersAllCount;

    public static void Refresh()
    {
        foreach (var effect in enabled.ToArray()) effect.Apply();
    }

    static void ResetBudgets()
    {
        budgetEpoch++;
        Array.Clear(liveCount);
    }

    /// <summary>Shows all effects, or none; null follows the settings.</summary>
    public static void SetOverride(bool? show)
    {
        if (show == modeOverride) return;
        modeOverride = show;
        Refresh();
    }

    /// <summary>Limits a screenshot to the effects of some casters.</summary>
    public static void SetCasterInShotFilter(Func<Entity, bool>? filter)
    {
        casterInShot = filter;
        Refresh();
    }

    /// <summary>
    /// Without an override, only effects of other players depend on the setting. An override of
    /// true shows these too, but the shot filter can still leave out an effect whose caster is
    /// known.
    /// </summary>
    bool ShouldShow() => modeOverride switch
    {
        null => !IsOtherPlayer(caster) || SettingsManager.ShowOtherSkills,
        false => false,
        true => casterInShot == null || caster == null || casterInShot(caster),
    };

    void Apply()
    {
        var budget = BudgetFor(caster);
        if (HoldsSlot && heldBudget != budget) ReleaseSlot();
        // A component that is not running is restored without taking a slot, so it does not count
        // towards the limit.
        if (ShouldShow() && (!IsRunning || ClaimSlot(budget)))
        {
            Restore();
            return;
        }
        ReleaseSlot();
        Hide();
    }

    bool ClaimSlot(Budget budget)
    {
        if (HoldsSlot) return true;
        // With a cap of 10 and 10 slots taken, the eleventh effect is refused and Apply hides it.
        if (liveCount[(int)budget] >= CapFor(budget)) return false;
        liveCount[(int)budget]++;
        heldBudget = budget;
        slotEpoch = budgetEpoch;
        return true;
    }

    void ReleaseSlot()
    {
        // A slot from an earlier epoch is no longer in the count, so giving it back must not lower
        // the new one.
        if (!HoldsSlot) return;
        slotEpoch = -1;
        if (liveCount[(int)heldBudget] > 0) liveCount[(int)heldBudget]--;
    }

    void Hide()
    {
        drawn.Clear();
        Object.GetAllBelow(drawn, true);
        foreach (var renderer in drawn)
        {
            // Only what was on is remembered, so Restore leaves alone what the effect had off
            // itself, and a repeated Hide adds nothing twice.
            if (!renderer.Enabled) continue;
            renderer.Enabled = false;
            hiddenRenderers.Add(renderer);
        }
        canvases.Clear();
        Object.GetAllBelow(canvases, true);
        foreach (var canvas in canvases)
        {
            if (!canvas.Enabled) continue;
            canvas.Enabled = false;
            hiddenBehaviours.Add(canvas);
        }
    }

    void Restore()
    {
        // Parts of the effect can have been destroyed while it was hidden.
        foreach (var renderer in hiddenRenderers)
            if (renderer.IsAlive()) renderer.Enabled = true;
        foreach (var canvas in hiddenBehaviours)
            if (canvas.IsAlive()) canvas.Enabled = true;
        hiddenRenderers.Clear();
        hiddenBehaviours.Clear();
    }

    protected override void OnEnabled()
    {
        enabled.Add(this);
        Apply();
    }

    protected override void OnDisabled()
    {
        enabled.Remove(this);
        ReleaseSlot();
    }
}
