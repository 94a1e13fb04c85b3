/*
 * Carries a pickup id as pickupClear; null stays distinct from id 0.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponsePickupClear : Response
{
    public int? PickupId;

    public ResponsePickupClear() => Cmd = "pickupClear";
}
