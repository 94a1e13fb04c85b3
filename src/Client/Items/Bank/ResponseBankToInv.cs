namespace Everglow.Core.Comm.Messages;

public sealed class ResponseBankToInv : Response
{
    public int bankID;

    public ResponseBankToInv() => Cmd = "BankToInv";
}
