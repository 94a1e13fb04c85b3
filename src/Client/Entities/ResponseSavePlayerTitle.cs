namespace Everglow.Entities;

public sealed class ResponseSavePlayerTitle : Response
{
    public int CharID;
    public string? Title;

    public ResponseSavePlayerTitle() => Cmd = "savePlayerTitle";

    /// <summary>Raised when the player has another title.</summary>
    public static Signal Saved { get; } = new();

    public bool IsOwn => SessionState.LoginData?.account?.chars is [{ } first, ..] && first.charid == CharID;

    public override void Execute()
    {
        Log.Info($"[ResponseSavePlayerTitle] CharID={CharID} Title='{Title}'");
        if (!IsOwn || Entity.mainPlayer is not { } player) return;
        player.Title = Title;
        Saved.Raise();
    }

    [ChatCommand("saveplayertitle", Access = Access.Vip)]
    static void HandleSavePlayerTitle(string[] words)
    {
        if (words is [_, not "", ..]) Tellum.Instance?.sendRequest(new RequestSavePlayerTitle(string.Join(' ', words[1..])));
        else Log.Info("Error: Title required");
    }
}
