using Everglow.Audio;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Skills;
using Everglow.Ui;

namespace Everglow.Fight;

/// <summary>The player's own combat: turns key presses into requests, and the server's answers into cooldowns, casts and hits.</summary>
public sealed partial class Combat : Singleton<Combat>
{
    const long BusyAfterMs = 1000;

    /// <summary>The template of each kind of battle text.</summary>
    [Required] public Template? popupNormal, popupCrit, popupHeal, popupHealCrit, popupPlayerWasHit, popupPlayerWasCrit, popupMiss,
        popupDodge, popupBlock, popupDOT, popupHOT, popupAura, popupBuff, popupBuffFade, popupDebuff, popupStream, popupExp, popupGold;

    /// <summary>Draws hitboxes for developers.</summary>
    [CodeOnly] public bool showHitboxes;
    /// <summary>Whether the server has the geometry of the map, and therefore needs the position of feet.</summary>
    [CodeOnly] public bool mapHasGeometry { get => Entity.mapHasGeometry; set => Entity.mapHasGeometry = value; }

    /// <summary>Slots whose button flashes when they are ready again.</summary>
    public readonly HashSet<int> slotsAwaitingPing = [];
    readonly HashSet<int> indexResetRingsToClear = [];

    public SkillExecutionState ExecutionState { get; } = new(static () => Now);
    public AutoAttackController? autoAttackController { get; private set; }

    /// <summary>Milliseconds since the game started, not slowed down with the game's clock.</summary>
    internal static long Now => (long)(Host.Current.Clock.Real * 1000);

    protected override void OnEnabled()
    {
        Hear(InputManager.ActionEvent, onCombatKey);
        Hear(EntityAnimationControl.PlayerIsFree, OnAnimationInterruptible);
        Hear(BattleTextBouncer.damageDone, Feel);
        SettingsManager.MayChangeClothes = MayChangeClothes;
    }

    static bool MayChangeClothes()
    {
        if (Instance is not { } driver || !driver.inCombat()) return true;
        driver.DisplayCombatMessage("You can not change equipment while in combat!", true);
        return false;
    }

    protected override void OnStart()
    {
        autoAttackController = new(this);
        Run(PollServerHitboxes());
        Object.Add<PadZoneDebugDrawer>();
    }

    protected override void OnFixedStep()
    {
        if (Entity.mainPlayer is { moveUpdater: not null } player) player.ChargeRun.Watch();
    }

    protected override void OnUpdate()
    {
        ForgetUnanswered();
        UseLate();
        ReleaseHeldSkills();
    }

    /// <summary>Gives up casts and skills whose answer never came, so that they block nothing for ever.</summary>
    void ForgetUnanswered()
    {
        // Charges, casts and held skills take their time; only when none is left is an answer missing.
        bool isBusy = casts.Count > 0 || ExecutionState.ChargingSlot != null || HoldsSkill();
        if (!ExecutionState.ForgetUnanswered(!isBusy && Now - lastTS > SkillExecutionState.ForgottenAfterMs)) return;
        if (Entity.mainPlayer?.animation.OrNull() is { currentAnimation: LoopingCombatAnimation loop } control
            && CombatPlayer.Instance?.IsTriggered(loop.slot) != true) control.Cues.CancelLoop();
        TryExecuteQueuedSkill();
    }

    protected override void OnDisabled()
    {
        autoAttackController?.Stop();
        earlyAutoRefire?.Stop();
        earlyAutoRefire = null;
        autoCdPredicted = false;
    }

    public static SkillSlotButton? getSlot(int slot) => UISkillSlots.Instance?.GetSlot(slot);
    public static Skill? getSkillBySlot(int slot) => getSlot(slot)?.sk;
    public static bool isSkillAuto(int slot) => getSkillBySlot(slot) is { Action: Skill.ActionType.Auto };

    public float autoHRange
    {
        get => autoAttackController?.HorizontalRange ?? 0;
        set { if (autoAttackController != null) autoAttackController.HorizontalRange = value; }
    }

    public float autoVRange
    {
        get => autoAttackController?.VerticalRange ?? 0;
        set { if (autoAttackController != null) autoAttackController.VerticalRange = value; }
    }

    /// <summary>Whether the player fights, is dead or is blocked by a skill.</summary>
    public bool inCombat()
    {
        if (Entity.mainPlayer is not { } player) return false;
        bool isBlocked = player.isStunned || player.isSkillBlocked || player.isMovementBlocked;
        return player.currentState != Entity.State.Alive || isBlocked || ExecutionState.IsWaitingForServer;
    }

    /// <summary>Whether a skill waits for this client or the server.</summary>
    public bool inCombatProcess() =>
        ExecutionState.HasSlotsAwaitingInput || ExecutionState.HasSlotsProcessing || Now - lastTS <= BusyAfterMs;

    /// <summary>Whether the player may leave the cell.</summary>
    public static bool CanChangeCells
    {
        get
        {
            if (Entity.mainPlayer is not { } player) return true;
            if (player.isDashing || player.isCharging || player.channel != null) return false;
            if (player.isMovementBlocked || player.isStunned) return false;
            return MaximumSkillHoldBar.Get()?.IsShowingMode(MaximumSkillHoldBar.Modes.Hold) != true;
        }
    }

    public void AddIndexResetRingClear(int slot) => indexResetRingsToClear.Add(slot);
    public bool RemoveIndexResetRingClear(int slot) => indexResetRingsToClear.Remove(slot);
    public void ClearIndexResetRingClears() => indexResetRingsToClear.Clear();

    const float WarningTime = 2.4f, WarningMargin = 140;
    static readonly Color Warning = new(1, 0.36f, 0.28f);

    SceneObject? warningMessage;
    string warningText = "";
    float warningSince;

    /// <summary>Tells the player in red why something does not work now; the same text is repeated only when it begins to fade.</summary>
    /// <param name="center">In the middle of the screen instead of above the skills.</param>
    public void DisplayCombatMessage(string message, bool center = false)
    {
        // Windows cover the middle of the screen.
        if (center && GameInput.Instance.OrNull()?.IsAnyWindowOrPanelOpen() == true)
        {
            UINotify.ShowError(message);
            return;
        }
        if (warningMessage.IsAlive())
        {
            if (warningText == message && Clock.Now - warningSince < WarningTime / 2) return;
            warningMessage.Destroy();
        }
        var place = Scenes.Find(center ? "RewardTextPanel" : "SlotsContainer");
        warningMessage = Templates.Make("UI/QuestRewardText", place?.Transform);
        if (warningMessage == null) return;
        warningText = message;
        warningSince = Clock.Now;
        warningMessage.Destroy(WarningTime);                       // also while a window hides it
        if (warningMessage.GetBelow<TextLabel>(true) is { } label)
        {
            label.Text = message;
            label.Color = Warning;
            // A long reason of the server is written smaller.
            if (Landmarks.HudArea?.Transform is UiRect screen)
                label.Size *= MathF.Min(1, (screen.Size.X - WarningMargin) / label.PreferredWidth);
        }
        AudioManager.Play("SFX_Error");
    }
}
