namespace Everglow.Core.Comm.Messages;

public sealed class StatusEffect : Response
{
    public string? targetString;
    public StatusEffects status;

    public StatusEffect() => Cmd = "statusEffect";
}
