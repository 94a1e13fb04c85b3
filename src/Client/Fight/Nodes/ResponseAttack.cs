using Everglow.Entities;
using Everglow.Figures;
using Everglow.Story;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

public sealed class ResponseAttack : Response
{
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
        if (CasterEntity is not { currentState: not Entity.State.Dead } caster || CombatPlayer.Instance is not { } runner || Combat.Instance is not { } driver) return;
        bool isMain = caster.isMainPlayer, isAnswer = StatusCode is NodeStatusCode.Fail or NodeStatusCode.Success;
        if (isMain) driver.lastTS = Combat.Now;
        if (!caster.isPlayer) caster.currentState = Entity.State.Combat;
        if (StatusCode == NodeStatusCode.Branch)
        {
            runner.ProcessNodes(caster, Nodes, -1, false, Seq);
            return;
        }
        if (isMain && StatusCode != NodeStatusCode.Header)
        {
            if (Slot != -1 && driver.RemoveIndexResetRingClear(Slot) && StatusCode == NodeStatusCode.Success)
            {
                driver.getSlot(Slot)?.resetRing?.Disable();
                IndexSkillResetRing.CompleteOthers();
            }
            driver.RecordRtt(Slot);
            if (StatusCode == NodeStatusCode.Fail) driver.TakeEarlyAutoCooldown(Slot, Nodes);
        }
        bool waits = AfterSeq >= 1 && StatusCode == NodeStatusCode.Header && caster.animation.OrNull()?.Cues.Casts.ParkAfterCast(AfterSeq, () => runner.ProcessNodes(caster, Nodes, Slot, Wait, 0)) == true;
        if (!waits) runner.ProcessNodes(caster, Nodes, Slot, Wait, Seq);
        if (!isMain || !isAnswer) return;
        if (StatusCode == NodeStatusCode.Fail) ShowError(driver);
        else if (Slot == 0 && driver.isSkillAuto(0)) driver.autoHRange = driver.autoVRange = 0;
        else if (Slot is >= 0 and <= LastSlot) driver.slotsAwaitingPing.Add(Slot);
        driver.OnServerResponse(Slot, StatusCode == NodeStatusCode.Success);
    }

    const int LastSlot = 5;

    void ShowError(Combat driver)
    {
        if (string.IsNullOrEmpty(Error)) return;
        if (Slot is < 0 or > LastSlot)
        {
            UIQuestTracker.Notify(Error);
            return;
        }
        string text = Error;
        if (text.Contains("Not enough Mana!"))
        {
            string[] parts = text.Split(',');
            if (parts.Length > 1 && int.TryParse(parts[1], NumberStyles.Integer, null, out int needed)) driver.getSlot(Slot)?.RequireMana(needed);
            text = parts[0];
        }
        driver.DisplayCombatMessage(text);
    }
}
