namespace Everglow.Fight;

public sealed class ResponseSetSpellstoneQuickslot : Response
{
    public bool Success;
    public int itemID;
    public string? Message;

    public ResponseSetSpellstoneQuickslot() => Cmd = "setSpellstoneQuickslot";
}
