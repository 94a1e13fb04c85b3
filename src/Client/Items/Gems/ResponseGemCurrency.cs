namespace Everglow.Items;

public sealed class ResponseGemCurrency : Response
{
    public bool bSuccess;
    public string? message;
    public int Dust;
    public int Gold;

    public ResponseGemCurrency() => Cmd = "gemCurrency";
}
