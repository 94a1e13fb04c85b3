using Everglow.Engine.Physics;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>Shows a message to a player who steps on it.</summary>
[ForArchives]
public sealed class MapMessagePad : MapZone
{
    public string message = "Locked!";

    protected override void OnPlayerEnter() => UINotify.Show(message, 3);
    protected override void OnOtherEnter(Collider other) => Log.Info(message);
}
