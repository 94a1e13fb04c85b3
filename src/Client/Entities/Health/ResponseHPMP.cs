/*
 * Passes HP and RP to Regen of the named player, falling back to mainPlayer if getPlayer finds
 * nobody.
 */
namespace Everglow.Entities;

public sealed class ResponseHPMP : Response
{
    public string? unm;
    public int HP;
    public int RP;
    public Entity.State State;
    public bool Resting;

    public ResponseHPMP() => Cmd = "hpmp";

    public override void Execute() => (Entity.getPlayer(unm) ?? (unm == Entity.mainPlayer?.Name ? Entity.mainPlayer : null))?.Regen(HP, RP);
}
