namespace Everglow.Story;

public sealed class ResponseGetApop : Response
{
    public Dictionary<int, string>? apopData;

    public ResponseGetApop() => Cmd = "getApop";

    public override void Execute()
    {
        ApopData.AddApopData(apopData ?? []);
        ApopGreeting.Show();
    }
}
