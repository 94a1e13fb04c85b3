/*
 * Carries an emote string and the user's id as emotea.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseEmote : Response
{
    public string? strEmote;
    public int userID;

    public ResponseEmote() => Cmd = "emotea";
}
