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
        BattleTextBouncer.Dispense(NodeKeys.Find(casterTS), hit, new() { damage = HP, targetHP = tHP, dType = BattleTextBouncer.DamageType.DoT, life = hit.lives });
        hit.HP = tHP;
    }
}
