namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGemDustDiscount : Response
{
    public int Percent;

    public ResponseGemDustDiscount() => Cmd = "gemDustDiscount";
}
