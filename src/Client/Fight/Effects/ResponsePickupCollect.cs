/*
 * Plays a pickup's collect effect, removes the pickup and shows each gained aura as a buff text at
 * the collector, if found.
 */
namespace Everglow.Fight;

public sealed class ResponsePickupCollect : Response
{
    public int PickupId;
    public List<string>? Auras;
    public string? Collector;

    public ResponsePickupCollect() => Cmd = "pickupCollect";

    public override void Execute()
    {
        // Has to come before DestroyById, which removes the entry that PlayCollect looks up.
        PickupCollider.PlayCollect(PickupId);
        PickupCollider.DestroyById(PickupId);
        if (NodeKeys.Find(Collector) is not { } collector) return;
        foreach (string aura in Auras ?? [])
            BattleTextBouncer.CreateMessage(collector, "+" + aura, BattleTextBouncer.AuraType.Buff)?.ActivateMessage();
    }
}
