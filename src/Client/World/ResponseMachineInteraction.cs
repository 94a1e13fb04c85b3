namespace Everglow.World;

public sealed class ResponseMachineInteraction : Response
{
    public int machineID;

    public ResponseMachineInteraction() => Cmd = "machineInteract";

    public static Signal<int> OnMachineInteraction { get; } = new();

    public override void Execute() => OnMachineInteraction.Raise(machineID);
}

/// <summary>Named by the protocol; no message carries it.</summary>
public sealed class ResponseMachines;
