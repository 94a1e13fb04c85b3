/*
 * Carries a name and the Entity.State that goes with it as ChangeState.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseChangeState : Response
{
    public string? unm;
    public Entity.State State;

    public ResponseChangeState() => Cmd = "ChangeState";
}
