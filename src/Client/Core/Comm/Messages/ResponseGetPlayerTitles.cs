/*
 * Stores the received titles, or an empty list in place of null, before telling OnTitlesReceived.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGetPlayerTitles : Response
{
    public List<string>? Titles;

    public ResponseGetPlayerTitles() => Cmd = "getPlayerTitles";

    /// <summary>
    /// A plain field and no event, so = replaces earlier listeners where += keeps them.
    /// </summary>
    public static Action<List<string>>? OnTitlesReceived;

    public override void Execute()
    {
        Game.PlayerTitles = Titles ?? [];
        OnTitlesReceived?.Invoke(Game.PlayerTitles);
    }
}
