namespace Everglow.Items;

public sealed class ResponseGemDustDiscount : Response
{
    public int Percent;

    public ResponseGemDustDiscount() => Cmd = "gemDustDiscount";
}
