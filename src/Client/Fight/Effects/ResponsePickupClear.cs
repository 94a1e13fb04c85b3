/*
 * Removes the pickup with the given id, or every registered one if the message has no id.
 */
namespace Everglow.Fight;

public sealed class ResponsePickupClear : Response
{
    public int? PickupId;

    public ResponsePickupClear() => Cmd = "pickupClear";

    public override void Execute()
    {
        if (PickupId is { } one) PickupCollider.DestroyById(one);
        else PickupCollider.DestroyAll();
    }
}
