namespace Everglow.Entities;

public sealed class ResponseSavePlayerTitle : Response
{
    public int CharID;
    public string? Title;

    public ResponseSavePlayerTitle() => Cmd = "savePlayerTitle";

    public override void Execute()
    {
        Log.Info($"[ResponseSavePlayerTitle] CharID={CharID} Title='{Title}'");
        if (SessionState.LoginData?.account?.chars is [{ } first, ..] && first.charid == CharID && Entity.mainPlayer is { } player) player.Title = Title;
    }

    [ChatCommand("saveplayertitle", Access = 22)]
    static void HandleSavePlayerTitle(string[] words)
    {
        if (words is [_, not "", ..]) Tellum.Instance?.sendRequest(new RequestSavePlayerTitle(string.Join(' ', words[1..])));
        else Log.Info("Error: Title required");
    }
}
