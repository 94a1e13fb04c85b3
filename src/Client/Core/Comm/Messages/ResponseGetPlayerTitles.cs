namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGetPlayerTitles : Response
{
    public List<string>? Titles;

    public ResponseGetPlayerTitles() => Cmd = "getPlayerTitles";
}
