namespace Everglow.Items;

public sealed class ResponseBankToInv : Response
{
    public int bankID;

    public ResponseBankToInv() => Cmd = "BankToInv";
}
