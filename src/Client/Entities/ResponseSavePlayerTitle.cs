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
}
