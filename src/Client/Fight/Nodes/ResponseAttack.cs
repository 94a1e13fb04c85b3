/*
 * Plays the server's answer to a skill request and brings the player's skill bar in line with it.
 * For the own player TakeAnswer runs before the nodes are played and Finish after them; for others
 * only the nodes count. A Branch plays its nodes and ends there, and a Header may have to wait
 * until an earlier cast has been played.
 */
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Story;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

public sealed class ResponseAttack : Response
{
    const int LastSlot = 5;

    public string? Caster;
    public JArray? Nodes;
    public int Slot;
    public bool Wait;
    public NodeStatusCode StatusCode;
    public string? Error;
    public int Seq;
    public int AfterSeq;

    /// <summary>Looked up only when it is needed, since the entity may have come with the message before.</summary>
    [JsonIgnore] public Entity? CasterEntity => Entity.Nearby(Caster);

    public ResponseAttack() => Cmd = "Attack";

    public override void Execute()
    {
        if (CasterEntity is not { currentState: not Entity.State.Dead } caster) return;
        if (CombatPlayer.Instance is not { } runner || Combat.Instance is not { } driver) return;
        bool isMain = caster.isMainPlayer;
        if (isMain) driver.lastTS = Combat.Now;
        if (!caster.isPlayer) caster.currentState = Entity.State.Combat;
        if (StatusCode == NodeStatusCode.Branch)
        {
            // A branch belongs to no slot, hence -1, and none of the bookkeeping below is done for
            // it.
            runner.ProcessNodes(caster, Nodes, -1, false, Seq);
            return;
        }
        // A header is not yet the final answer, so the slot's ring and round trip are left alone.
        if (isMain && StatusCode != NodeStatusCode.Header) TakeAnswer(driver);
        if (!WaitsForCast(caster, runner)) runner.ProcessNodes(caster, Nodes, Slot, Wait, Seq);
        if (isMain && StatusCode is NodeStatusCode.Fail or NodeStatusCode.Success) Finish(driver);
    }

    void TakeAnswer(Combat driver)
    {
        // The ring's entry is removed on failure as well, since that call comes before the status
        // is tested. Only a success disables the ring.
        if (Slot != -1 && driver.RemoveIndexResetRingClear(Slot) && StatusCode == NodeStatusCode.Success)
        {
            Combat.getSlot(Slot)?.resetRing?.Disable();
            IndexSkillResetRing.CompleteOthers();
        }
        driver.RecordRtt(Slot);
        if (StatusCode == NodeStatusCode.Fail) driver.TakeEarlyAutoCooldown(Slot, Nodes);
    }

    /// <summary>Leaves the nodes for later, if an earlier cast of the same caster has not been played yet.</summary>
    bool WaitsForCast(Entity caster, CombatPlayer runner)
    {
        if (AfterSeq < 1 || StatusCode != NodeStatusCode.Header || caster.animation.OrNull() is not { } control) return false;
        // If the nodes are parked, this returns true and Execute must not play them too.
        return control.Cues.Casts.ParkAfterCast(AfterSeq, News.Late(() => runner.ProcessNodes(caster, Nodes, Slot, Wait, 0)));
    }

    void Finish(Combat driver)
    {
        bool isSuccess = StatusCode == NodeStatusCode.Success;
        if (!isSuccess) ShowError(driver);
        else if (Slot == 0 && Combat.isSkillAuto(0)) driver.autoHRange = driver.autoVRange = 0;
        else if (Slot is >= 0 and <= LastSlot) driver.slotsAwaitingPing.Add(Slot);
        driver.OnServerResponse(Slot, isSuccess);
    }

    void ShowError(Combat driver)
    {
        if (string.IsNullOrEmpty(Error)) return;
        // Errors outside the slots of the skill bar are shown as a notice instead of a combat
        // message.
        if (Slot is < 0 or > LastSlot)
        {
            UIQuestTracker.Notify(Error);
            return;
        }
        string text = Error;
        if (text.Contains("Not enough Mana!"))
        {
            // The amount follows the text.
            string[] parts = text.Split(',');
            // From "Not enough Mana!,30" the slot learns that it needs 30, and the player reads
            // only the part before the comma.
            if (parts.Length > 1 && int.TryParse(parts[1], out int needed)) Combat.getSlot(Slot)?.RequireMana(needed);
            text = parts[0];
        }
        driver.DisplayCombatMessage(text);
    }
}
