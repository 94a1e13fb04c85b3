/*
 * Shows a tick of damage over time at once, without the queue that skill hits go through.
 */
namespace Everglow.Fight;

public sealed class ResponseDot : Response
{
    public string? targetString;
    public int HP;
    public int tHP;
    public string? casterTS;

    public ResponseDot() => Cmd = "DoTTick";

    public override void Execute()
    {
        if (NodeKeys.Find(targetString) is not { } hit || !hit.inSameFrame()) return;
        var ticket = new DamageTicket { damage = HP, targetHP = tHP, dType = BattleTextBouncer.DamageType.DoT };
        BattleTextBouncer.Dispense(NodeKeys.Find(casterTS), hit, ticket);
        // Set here too, since Dispense may leave other players untouched.
        hit.HP = tHP;
    }
}
