/*
 * Passes the machineID on to the subscribers of OnMachineInteraction when executed.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMachineInteraction : Response
{
    public int machineID;

    public ResponseMachineInteraction() => Cmd = "machineInteract";

    /// <summary>
    /// Static, so subscriptions outlast a single message and hold until they are removed.
    /// </summary>
    public static event Action<int>? OnMachineInteraction;

    public override void Execute() => OnMachineInteraction?.Invoke(machineID);
}

/// <summary>Named by the protocol; no message carries it.</summary>
public sealed class ResponseMachines;
