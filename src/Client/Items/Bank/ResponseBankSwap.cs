namespace Everglow.Items;

public sealed class ResponseBankSwap : Response
{
    public int invID;
    public int bankID;

    public ResponseBankSwap() => Cmd = "BankSwap";
}
