/*
 * Carries a pickup's id, its collector and a list of aura strings as pickupCollect.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponsePickupCollect : Response
{
    public int PickupId;
    public List<string>? Auras;
    public string? Collector;

    public ResponsePickupCollect() => Cmd = "pickupCollect";
}
