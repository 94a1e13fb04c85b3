namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMachineInteraction : Response
{
    public int machineID;

    public ResponseMachineInteraction() => Cmd = "machineInteract";
}
