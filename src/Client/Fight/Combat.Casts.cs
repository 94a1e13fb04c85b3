using System.Numerics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Skills;
using HoldModes = Everglow.Fight.MaximumSkillHoldBar.Modes;

namespace Everglow.Fight;

// Casts with their bar, held skills, and skills that keep hitting.
public sealed partial class Combat
{
    const float MoveBreakDistance = 1, PendingCastHoldFailsafe = 2, Linger = 2, StreamStep = 0.15f, LongestStream = 7;

    /// <summary>A cast from its start until the server has answered.</summary>
    public sealed class CastState(string slot, string context, bool moveBreak)
    {
        public readonly string Slot = slot, Context = context;
        /// <summary>Whether it ends when the player moves.</summary>
        public readonly bool MoveBreak = moveBreak;
        /// <summary>The slot as a number; -1 for none.</summary>
        public readonly int Number = int.TryParse(slot, NumberStyles.AllowLeadingSign, null, out int number) ? number : -1;
        /// <summary>When its skill was requested.</summary>
        public int StartFrame;
        public Routine? Routine;
        public bool Completed;
    }

    readonly List<CastState> casts = [];
    int lastCompletedCastSlot = -1, lastCompletedCastFrame = -1;
    (int Slot, float Since)? pendingCastHold;

    /// <summary>The server is about to start a cast, for which the player stands still.</summary>
    public bool PendingCastHold => pendingCastHold is { } hold && Clock.Now - hold.Since < PendingCastHoldFailsafe;
    public bool HasMoveBreakCast => casts is [{ MoveBreak: true, Completed: false }, ..] || PendingCastHold;

    public void ArmPendingCastHold(int slot)
    {
        if (PendingCastHold && slot != pendingCastHold?.Slot) return;
        pendingCastHold = (slot, Clock.Now);
        Entity.mainPlayer?.moveUpdater?.StopWalking(false);
    }

    /// <param name="slot">The skill for which the player stood still; -1 for any.</param>
    public void ClearPendingCastHold(int slot)
    {
        if (slot < 0 || slot == pendingCastHold?.Slot) pendingCastHold = null;
    }

    public void StartCast(string slot, string contextId, int castMS, bool moveBreak, int transitMS)
    {
        var cast = new CastState(slot, contextId, moveBreak);
        cast.StartFrame = chainStartFrames.Remove(cast.Number, out int asked) ? asked : Clock.Frame;
        casts.Add(cast);
        ClearPendingCastHold(cast.Number);
        bool isFirst = casts.Count == 1;
        if (!isFirst || castMS <= 0)
        {
            FinishCast(cast, completed: isFirst);
            return;
        }
        if (moveBreak) Entity.mainPlayer?.moveUpdater?.StopWalking(false);
        int barMS = Math.Clamp(castMS - Math.Clamp(transitMS, 0, castMS / 2), 1, castMS);
        MaximumSkillHoldBar.Get()?.Show(cast.Number, barMS, HoldModes.Cast);
        var running = Run(RunCast(cast, barMS));
        if (casts.Contains(cast)) cast.Routine = running;
    }

    static Vector2 CastDriftAnchor => Entity.mainPlayer?.eGO.OrNull()?.Transform.Position.AsVector2() ?? default;

    IEnumerator<Wait> RunCast(CastState cast, int barMS)
    {
        string? frame = Entity.mainPlayer?.Frame;
        var anchor = CastDriftAnchor;
        for (float left = barMS / 1000f; left > 0; left -= Clock.Delta)
        {
            bool isAble = Entity.mainPlayer is { currentState: not Entity.State.Dead, isStunned: false } player && player.Frame == frame;
            bool hasMoved = cast.MoveBreak && Vector2.Distance(anchor, CastDriftAnchor) > MoveBreakDistance;
            if (!isAble || hasMoved)
            {
                FinishCast(cast, false);
                yield break;
            }
            yield return Wait.NextFrame;
        }
        cast.Completed = true;
        if (casts.IndexOf(cast) == 0 && cast.Number >= 0)
        {
            lastCompletedCastSlot = cast.Number;
            lastCompletedCastFrame = cast.StartFrame;
        }
        float linger = Linger;
        for (; linger > 0 && casts.Contains(cast) && Entity.mainPlayer?.Frame == frame; linger -= Clock.Delta) yield return Wait.NextFrame;
        bool isAnswerOverdue = linger <= 0 && casts.Contains(cast);
        if (isAnswerOverdue && cast.Number >= 0) OnServerResponse(cast.Number, false);
        FinishCast(cast, true);
    }

    void FinishCast(CastState cast, bool completed)
    {
        int place = casts.IndexOf(cast);
        if (place < 0) return;
        casts.RemoveAt(place);
        var running = cast.Routine;
        cast.Routine = null;
        bool isParallel = cast.Number >= 0 && Entity.myPlayerData.ClassData.getSkill(cast.Number) is { Action: Skill.ActionType.Parallel };
        if (place == 0 && !completed && !isParallel && Entity.mainPlayer?.animation.OrNull() is { } control)
            EndLoop(control, cast.Number, LoopOwnedBy(control, cast.Number, cast.StartFrame));
        if (casts.Count == 0) MaximumSkillHoldBar.End(HoldModes.Cast);
        if (!completed && !cast.Completed) CombatPlayer.Instance?.SendNodeInput(new([cast.Slot, cast.Context, "Cast", "false"]));
        running?.Stop();
    }

    public void CancelCast()
    {
        for (int i = casts.Count - 1; i >= 0; i--)
            if (i < casts.Count) FinishCast(casts[i], false);
        lastCompletedCastSlot = -1;
        ClearPendingCastHold(-1);
    }

    /// <summary>Releases held skills, all but one.</summary>
    public void CancelActiveHold(int exceptSlot, bool notifyServer)
    {
        if (CombatPlayer.Instance is not { } runner) return;
        for (int slot = 0; slot < runner.TriggeredSkills.Length; slot++)
        {
            if (slot == exceptSlot || !runner.TriggeredSkills[slot]) continue;
            if (Entity.myPlayerData.ClassData.getSkill(slot) is not { Action: Skill.ActionType.Hold }) continue;
            runner.EndHold(slot);
            ExecutionState.RemoveSlotAwaitingInput(slot);
            if (Entity.mainPlayer?.animation.OrNull() is { } control)
            {
                control.Cues.ReleaseRestrictions();
                control.Cues.DropQueuedLoop(slot);
                if (control.currentAnimation is LoopingCombatAnimation) control.CancelAction();
            }
            if (notifyServer) Tellum.Instance?.sendRequest(new RequestCancelCharge(slot));
        }
    }

    /// <summary>The bar of a held skill is full: it is used as if its key were released.</summary>
    public void OnMaxHoldReached(int slot)
    {
        if (slot >= 0) InputManager.SetKeyDownMap(slot, false);
    }

    /// <summary>Whether a skill goes on because its key is held down.</summary>
    static bool HoldsSkill()
    {
        for (int slot = 0; slot < InputManager.SkillSlots; slot++)
            if (InputManager.GetKeyDownMap(slot) && CombatPlayer.Instance?.IsTriggered(slot) == true) return true;
        return false;
    }

    /// <summary>Releases held skills whose key is up, also while the player cannot press any, but only after the server has answered:
    /// before that it is unknown whether the skill is held at all.</summary>
    void ReleaseHeldSkills()
    {
        if (CombatPlayer.Instance is not { } runner || ExecutionState.IsWaitingForServer || ExecutionState.HasSlotsProcessing) return;
        for (int slot = 0; slot < InputManager.SkillSlots; slot++)
        {
            if (!runner.TriggeredSkills[slot] || InputManager.GetKeyDownMap(slot) || ExecutionState.IsSlotAwaitingInput(slot)) continue;
            runner.EndHold(slot);
            if (getSkillBySlot(slot) is { } skill && Skill.IsAboveFlex(skill.Action))
            {
                InputManager.ReleaseSkill(slot);
                return;
            }
            // The slot has got another skill meanwhile, which nobody holds.
            stopSkillStream();
            if (Entity.mainPlayer?.animation.OrNull() is { currentAnimation: LoopingCombatAnimation loop } control && loop.slot == slot)
                control.Cues.CancelLoop();
        }
    }

    /// <summary>Ends casts, channels and held skills: the player has died or left the cell.</summary>
    internal void EndHeldSkills()
    {
        tooEarly = null;
        CancelActiveHold(-1, true);
        CancelCast();
        stopSkillStream();
        if (CombatPlayer.Instance is { } runner) Array.Clear(runner.TriggeredSkills);
        MaximumSkillHoldBar.Get()?.Disable();
    }

    /// <summary>The player has stopped before reaching the target: tells the server that the charge is over, and frees the player for
    /// other skills.</summary>
    public void CancelPendingCharge()
    {
        if (ExecutionState.ChargingSlot is not { } slot) return;
        if (ExecutionState.ChargePacket.Count > 0 && ExecutionState.IsSlotAwaitingInput(slot))
        {
            Entity.mainPlayer?.moveUpdater?.FinalizeRangePacket(slot, true);
            return;
        }
        ExecutionState.CancelCharge();
        Tellum.Instance?.sendRequest(new RequestCancelCharge(slot));
    }

    public void startSkillStream()
    {
        if (Entity.mainPlayer is not { } player) return;
        stopSkillStream();
        player.channel = Run(SkillStream(player));
    }

    IEnumerator<Wait> SkillStream(Player player)
    {
        float end = Clock.Now + LongestStream;
        while (Clock.Now < end && player.currentState != Entity.State.Dead)
        {
            Tellum.Instance?.sendRequest(new RequestAttackStream(getStreamedHitbox(player)));
            yield return Wait.Seconds(StreamStep);
        }
        player.channel = null;
    }

    public void stopSkillStream()
    {
        if (Entity.mainPlayer is not { } player) return;
        player.channel?.Stop();
        player.channel = null;
    }

    /// <summary>The targets that the skill hits now.</summary>
    static List<string> getStreamedHitbox(Player player)
    {
        var touched = new List<string>();
        if (!player.eGO.IsAlive()) return touched;
        bool isWide = player.skillStreamType == 0;
        Vector2 offset = isWide ? new(10.8f, 5) : new(-5.4f, 7.23f), size = isWide ? new(21.6f, 11.52f) : new(22.8f, 14.33f);
        float side = player.eGO.Transform.Scale.X < 0 ? -1 : 1;
        var at = player.eGO.Transform.WorldPosition;
        NodeHitbox.Collect(touched, new(at.X + side * offset.X, at.Y + offset.Y), size, player);
        return touched;
    }
}
