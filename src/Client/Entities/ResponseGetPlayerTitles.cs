namespace Everglow.Entities;

public sealed class ResponseGetPlayerTitles : Response
{
    public List<string>? Titles;

    public ResponseGetPlayerTitles() => Cmd = "getPlayerTitles";

    public static Signal<List<string>> OnTitlesReceived { get; } = new();

    public override void Execute() => OnTitlesReceived.Raise(Titles ?? []);

    [ChatCommand("getplayertitles", Access = Access.Vip)]
    static void HandleGetPlayerTitles() => Tellum.Instance?.sendRequest(new RequestGetPlayerTitles());
}
