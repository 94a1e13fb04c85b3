using Everglow.World;

namespace Everglow.Scripts;

/// <summary>Starts the state of its object when the server says so, for everybody who stands there.</summary>
[ForArchives]
public sealed class StartedByServer : Component
{
    /// <summary>The number that the server tells.</summary>
    public int machineID;

    protected override void OnEnabled() => Hear(ResponseMachineInteraction.OnMachineInteraction, number =>
    {
        if (number == machineID) Object.Get<ActionState>()?.StartActions();
    });
}
