namespace Everglow.Items;

public sealed class ResponseDust : Response
{
    public bool bSuccess;
    public int Gained;
    public int Total;
    public int CharPatternID;
    public string? message;

    public ResponseDust() => Cmd = "dust";
}
