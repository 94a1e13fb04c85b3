namespace Everglow.Skills;

/// <summary>Whether the player may use a skill now: open requests, questions of the server, and the queued skill.</summary>
public sealed class SkillExecutionState(Func<long> now)
{
    public enum SlotState { Idle, Queued, Processing, AwaitingInput, Cooldown }

    const long QUEUE_EXPIRATION_MS = 5000;
    /// <summary>After this time a request without an answer no longer blocks other skills.</summary>
    public const long ForgottenAfterMs = 6000;

    readonly Dictionary<int, (SlotState State, long Since)> slotStates = [];
    long waitingSince;

    /// <summary>The queued skill and its target.</summary>
    public int? QueuedSlot { get; private set; }
    public string? QueuedTargetString { get; private set; }
    public long QueuedTimestamp { get; private set; }
    /// <summary>The skill for which the player charges at the target.</summary>
    public int? ChargingSlot { get; private set; }
    public List<string> ChargePacket { get; private set; } = [];
    public string? ChargeContextId { get; private set; }
    public bool IsProcessingQueue { get; set; }
    public bool IsWaitingForServer { get; private set; }

    public SlotState GetSlotState(int slot) => slotStates.GetValueOrDefault(slot).State;
    public bool IsSlotProcessing(int slot) => GetSlotState(slot) == SlotState.Processing;
    public bool IsSlotAwaitingInput(int slot) => GetSlotState(slot) == SlotState.AwaitingInput;
    public bool HasSlotsAwaitingInput => Has(SlotState.AwaitingInput);
    public bool HasSlotsProcessing => Has(SlotState.Processing);

    bool Has(SlotState state)
    {
        foreach (var slot in slotStates.Values)
            if (slot.State == state) return true;
        return false;
    }

    public bool CanExecuteSkill() => !IsWaitingForServer && !HasSlotsAwaitingInput && ChargingSlot == null && ChargePacket.Count == 0;
    public bool CanExecuteSkill(Skill.ActionType action, int slot) =>
        action == Skill.ActionType.Parallel ? GetSlotState(slot) == SlotState.Idle : CanExecuteSkill();

    public bool TryQueueSkill(int slot, string? target, Func<int, bool>? isCoolingDown = null)
    {
        if (isCoolingDown?.Invoke(slot) == true) return false;
        (QueuedSlot, QueuedTargetString, QueuedTimestamp) = (slot, target, now());
        return true;
    }

    public void ClearQueuedSkill() => (QueuedSlot, QueuedTargetString) = (null, null);
    public bool HasExpiredQueue => QueuedSlot != null && now() - QueuedTimestamp > QUEUE_EXPIRATION_MS;

    public void ClearExpiredQueue()
    {
        if (HasExpiredQueue) ClearQueuedSkill();
    }

    public void SetWaitingForServer(bool waits) => (IsWaitingForServer, waitingSince) = (waits, now());
    public void SetSlotProcessing(int slot) => slotStates[slot] = (SlotState.Processing, now());
    public void SetSlotAwaitingInput(int slot) => slotStates[slot] = (SlotState.AwaitingInput, now());
    public void ClearSlot(int slot) => slotStates.Remove(slot);

    public void RemoveSlotAwaitingInput(int slot)
    {
        if (IsSlotAwaitingInput(slot)) ClearSlot(slot);
    }

    public void RemoveSlotProcessing(int slot)
    {
        if (IsSlotProcessing(slot)) ClearSlot(slot);
    }

    public void StartCharge(int slot)
    {
        if (ChargingSlot != null) CancelCharge();
        ChargingSlot = slot;
    }

    public void CancelCharge()
    {
        if (ChargingSlot is { } slot) ClearSlot(slot);
        (ChargingSlot, ChargePacket, ChargeContextId) = (null, [], null);
    }

    public void SetChargePacket(List<string>? packet, string? contextId) => (ChargePacket, ChargeContextId) = (packet ?? [], contextId);

    /// <summary>A skill has been requested from the server.</summary>
    public void BeginRequest(int slot)
    {
        SetWaitingForServer(true);
        SetSlotProcessing(slot);
    }

    /// <summary>The server has asked a question about the skill, and waits for the answer.</summary>
    public void OnInputRequested(int slot)
    {
        if (!IsSlotAwaitingInput(slot)) SetSlotAwaitingInput(slot);
    }

    public void OnServerResponse(int slot)
    {
        ClearSlot(slot);
        IsWaitingForServer = false;
        if (ChargingSlot == slot) CancelCharge();
    }

    /// <summary>Drops requests that the server has not answered for a long time.</summary>
    /// <param name="withQuestions">Whether to drop skills with open questions of the server too.</param>
    /// <returns>Whether anything was dropped.</returns>
    public bool ForgetUnanswered(bool withQuestions)
    {
        long before = now() - ForgottenAfterMs;
        bool any = false;
        if (IsWaitingForServer && waitingSince < before) (IsWaitingForServer, any) = (false, true);
        if (slotStates.Count == 0) return any;
        foreach (var (slot, entry) in slotStates.ToArray())
            if ((withQuestions || entry.State == SlotState.Processing) && entry.Since < before) any |= slotStates.Remove(slot);
        return any;
    }

    public void ClearAll()
    {
        slotStates.Clear();
        (IsWaitingForServer, QueuedTargetString, QueuedTimestamp, QueuedSlot) = (false, null, 0, null);
        CancelCharge();
        IsProcessingQueue = false;
    }
}
