/*
 * Accepts the "getEquip" command and does nothing with it.
 */
namespace Everglow.Items;

public sealed class ResponseGetEquip : Response
{
    public ResponseGetEquip() => Cmd = "getEquip";

    public override void Execute() { }
}
