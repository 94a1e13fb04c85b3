namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSetSpellstoneQuickslot : Response
{
    public bool Success;
    public int itemID;
    public string? Message;

    public ResponseSetSpellstoneQuickslot() => Cmd = "setSpellstoneQuickslot";
}
