using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Items;
using Everglow.Settings;
using Everglow.Skills;
using Everglow.Ui;
using ActionType = Everglow.Skills.Skill.ActionType;

namespace Everglow.Fight;

/// <summary>One slot of the skill bar: shows a skill and whether it is ready, and uses it.</summary>
public sealed class SkillSlotButton : Component, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, IActionButton
{
    bool IActionButton.TakesActions => UISkillSlots.HasController && !UISkillSlots.QuickCastThisFrame && InputManager.InputEnabled;

    /// <summary>The slot for consumable items, if the class has no skill there.</summary>
    public const int ItemSlotNum = 5;

    const float TooltipDelay = 0.35f;

    /// <summary>0 is the automatic attack.</summary>
    public int SlotNum;
    public CooldownOverlay? cooldown;
    public TextLabel? textNum, chargeText;
    public Image? art, rechargeRing;
    public SceneObject? blockerImage, glow, hoverFrame, usedAnim, availableAnim, sign;
    public IndexSkillResetRing? resetRing;

    ToolTipData? toolTip;
    readonly SlotCharges charges;
    Routine? tooltipDelay;
    int manaRequirement;
    bool disabled, repeatBlocked, pointerDown, touchPressPending;
    InventoryItem? quickItem;

    public SkillSlotButton() => charges = new(this);

    [CodeOnly] public Skill? sk { get; private set; }
    /// <summary>Its cooldown begins with an animation that is still to come.</summary>
    [CodeOnly] public bool pendingCooldown;

    bool IsItemSlot => SlotNum == ItemSlotNum && sk == null;
    bool IsBlocked => blockerImage is { IsActive: true };

    protected override void OnEnabled()
    {
        UISkillSlots.Instance?.Register(this);
        Hear(CharacterClass.SkillsChanged, SpawnIcons);
        if (textNum != null) textNum.Text = (SlotNum + 1).ToString();
        if (usedAnim != null) usedAnim.IsActive = false;
        if (availableAnim != null) availableAnim.IsActive = false;
        SpawnIcons();
    }

    protected override void OnDisabled()
    {
        UISkillSlots.Instance?.Unregister(this);
        HideTooltip();
        ReleasePointer();
    }

    protected override void OnDestroyed() => toolTip.OrNull()?.Object.Destroy();

    void ReleasePointer()
    {
        if (!pointerDown) return;
        pointerDown = false;
        InputManager.SetKeyDownMap(SlotNum, false);
    }

    /// <summary>Shows the skill that the player's class has in this slot now.</summary>
    public void SpawnIcons()
    {
        var former = sk;
        sk = Entity.myPlayerData.ClassData.getSkill(SlotNum);
        bool keeps = sk != null && sk.ID == former?.ID && charges.Most > 0 && charges.Most == sk.MaxCharges;
        if (!keeps) charges.Clear();
        if (sk?.ID != former?.ID) disabled = false;
        if (cooldown != null) cooldown.sk = sk;
        ShowArt(sk?.Icon);
        quickItem = null;
        if (IsItemSlot) ShowQuickslotItem();
        if (sk != null)
        {
            if (!keeps && sk.MaxCharges > 0) SetCharges(sk.MaxCharges, sk.MaxCharges, 0, 0, 0);
            notEnoughMana(false);
            manaRequirement = 0;
            checkMana();
        }
        if (toolTip.IsAlive()) FillTooltip();
    }

    void ShowArt(string? icons)
    {
        if (art == null) return;
        art.Sprite = Skill.LoadIcon(icons);
        art.Object.IsActive = art.Sprite != null;
    }

    /// <summary>Shows the food or potion that the player chose for this slot.</summary>
    void ShowQuickslotItem()
    {
        quickItem = Entity.myPlayerData.playerInventory.QuickslotItem;
        if (art != null)
        {
            art.Sprite = quickItem == null ? null : ItemLine.PictureOf(quickItem);
            art.Object.IsActive = quickItem != null;
        }
        if (toolTip.IsAlive()) FillTooltip();
    }

    void UseQuickslotItem()
    {
        if (quickItem == null || Entity.mainPlayer is not { IsDefeated: false } player) return;
        if (player.isStunned)
        {
            Combat.Instance?.DisplayCombatMessage("You are stunned!");
            return;
        }
        pingUse();
        Tellum.Instance?.sendRequest(new RequestUseSpellstone(quickItem.ID, player.target?.TargetString ?? ""));
    }

    /// <summary>Changes the icon, as the next step of a skill has its own.</summary>
    public void SetIcon(string icon)
    {
        if (sk == null) return;
        sk.Icon = icon;
        ShowArt(icon);
    }

    void FillTooltip()
    {
        if (sk != null) toolTip!.setupTT(sk);
        else if (quickItem != null) toolTip!.setupItem(quickItem);
        else if (IsItemSlot) toolTip!.setupPotion();
        else HideTooltip();                        // its skill has left the class
    }

    IEnumerator<Wait> ShowTooltip()
    {
        yield return Wait.Seconds(TooltipDelay);
        if (!toolTip.IsAlive()) toolTip = Templates.Make("Prefab/Tooltip", Landmarks.HudArea?.Transform)?.Get<ToolTipData>();
        if (!toolTip.IsAlive()) yield break;
        toolTip.Object.IsActive = true;
        FillTooltip();
        toolTip.PlaceAt((UiRect)Transform);
    }

    void HideTooltip()
    {
        tooltipDelay?.Stop();
        tooltipDelay = null;
        if (toolTip.IsAlive()) toolTip.Object.IsActive = false;
    }

    public void SetSelected(bool on)
    {
        if (hoverFrame != null) hoverFrame.IsActive = on;
    }

    public void SetInputIconSelected(bool on)
    {
        if (sign != null) sign.IsActive = on;
    }

    internal void ShowNumber(bool on)
    {
        if (textNum != null) textNum.Object.IsActive = on;
    }

    void pingUse() => Restart(usedAnim);
    /// <summary>Flashes to show that it is ready again.</summary>
    public void pingIcon() => Restart(availableAnim);

    static void Restart(SceneObject? flash)
    {
        if (flash == null) return;
        flash.IsActive = false;
        flash.IsActive = true;
        flash.Get<Animator>()?.Advance(0);
    }

    void IPointerEnter.OnPointerEnter(PointerEvent e)
    {
        SetSelected(true);
        // A mouse that did not move stands where a window has closed, often by a click on its "Continue".
        bool isMeant = e.Id >= 0 || e.Delta != default;
        if (isMeant && (sk != null || IsItemSlot) && SettingsManager.ShowToolTips) tooltipDelay = Run(ShowTooltip());
    }

    void IPointerExit.OnPointerExit(PointerEvent e)
    {
        touchPressPending = false;
        SetSelected(false);
        HideTooltip();
    }

    /// <summary>A long touch shows the tooltip of a skill; a tap uses it. What can be held begins at once.</summary>
    bool DefersToPointerUp(PointerEvent e) =>
        e.Id >= 0 && sk is null or { Action: ActionType.Regular or ActionType.Auto or ActionType.Flex };

    void IPointerDown.OnPointerDown(PointerEvent e)
    {
        // Who types uses no skills; but this press ends the typing.
        TextInput.Active?.Deactivate();
        pointerDown = true;
        InputManager.SetKeyDownMap(SlotNum, true);
        touchPressPending = DefersToPointerUp(e);
        if (touchPressPending) return;
        HideTooltip();
        PressSkill();
    }

    void IPointerUp.OnPointerUp(PointerEvent e)
    {
        ReleasePointer();
        if (!touchPressPending) return;
        touchPressPending = false;
        if (toolTip is not { Object.IsActive: true }) PressSkill();
    }

    /// <summary>Uses the skill, after a charge at the target if the automatic attack does not reach it.</summary>
    public void PressSkill()
    {
        if (sk is not { Action: ActionType.Auto } auto)
        {
            UseSkill(false);
            return;
        }
        var player = Entity.mainPlayer;
        if (Combat.Instance is { } driver) driver.AutoAttackTarget = player?.target;
        bool isNear = Combat.isTargetInRange(player, player?.target, auto.AutoHRange, auto.AutoVRange);
        if (player is { isStunned: false, target.IsOpponent: true } && !isNear)
        {
            pingUse();
            player.Charge(0, auto.AutoHRange, auto.AutoVRange, auto.AutoHoldAtRange);
        }
        else UseSkill(false);
    }

    /// <param name="keyUp">The key of a held skill was released.</param>
    public void UseSkill(bool keyUp)
    {
        if (sk == null && !keyUp) UseQuickslotItem();
        if (sk == null || Combat.Instance is not { } driver) return;
        if (keyUp)
        {
            if (Skill.IsAboveFlex(sk.Action)) driver.Release(sk);
            return;
        }
        if (IsBlocked || Entity.mainPlayer is { isStunned: true })
        {
            driver.DisplayCombatMessage(IsBlocked ? "Not enough Mana!" : "You are stunned!");
            return;
        }
        pingUse();
        if (cooldown?.cooldownActive() != true) driver.getActionResult(sk);
        else if (Combat.IsQueueable(sk)) driver.QueueSkill(SlotNum);
        // Sent as soon as it is ready.
        else if (sk.Action == ActionType.Auto) driver.startAutoTimer();
    }

    bool RepeatHeld => pointerDown || InputManager.IsSlotKeyHeld(SlotNum);

    /// <summary>The server allows no repetition until the key has been released.</summary>
    public void BlockRepeat() => repeatBlocked = true;

    void RepeatWhileHeld()
    {
        if (!RepeatHeld)
        {
            repeatBlocked = false;
            return;
        }
        if (repeatBlocked || !InputManager.InputEnabled || pendingCooldown || cooldown?.cooldownActive() == true) return;
        if (Entity.mainPlayer?.target is not { currentState: not Entity.State.Dead } target || !target.inSameFrame()) return;
        if (Combat.Instance?.ExecutionState.CanExecuteSkill() == true) UseSkill(false);
    }

    public void notEnoughMana(bool show)
    {
        if (blockerImage != null && (show || !disabled)) blockerImage.IsActive = show;
    }

    /// <summary>The server has sent what the skill costs.</summary>
    public void RequireMana(int amount)
    {
        manaRequirement = amount;
        notEnoughMana(true);
    }

    public void checkMana()
    {
        if (sk == null || Entity.mainPlayer is not { } player) return;
        if (sk.RegularMana >= 1) notEnoughMana(player.RP < sk.RegularMana);
        else if (manaRequirement < 1 || player.RP >= manaRequirement)
        {
            manaRequirement = 0;
            notEnoughMana(false);
        }
    }

    public void disableSkill(bool off)
    {
        disabled = off;
        notEnoughMana(off);
        if (!off) checkMana();
    }

    /// <summary>Starts its cooldown, in milliseconds.</summary>
    public void showCooldown(float ms)
    {
        if (sk is { Action: ActionType.Auto } && Combat.Instance?.TakeAutoCdPrediction() == true) cooldown?.ResyncCooldown(ms);
        else cooldown?.SetRemaining(ms);
    }

    /// <summary>Shows it as at the start of a fight.</summary>
    public void Reset()
    {
        pendingCooldown = false;
        cooldown?.ClearCooldown();
        resetRing?.Disable();
        if (glow != null) glow.IsActive = false;
    }

    public void SetCharges(int left, int max, float nextInMs, float rechargeMs, float useCdMs) =>
        charges.Set(left, max, nextInMs, rechargeMs, useCdMs);

    protected override void OnUpdate()
    {
        if (sk is { Action: ActionType.Repeat }) RepeatWhileHeld();
        if (IsItemSlot && quickItem != Entity.myPlayerData.playerInventory.QuickslotItem) ShowQuickslotItem();
        if (IsItemSlot && quickItem != null) MealHint.Watch(quickItem);
        charges.Update();
    }
}
