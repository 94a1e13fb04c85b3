/*
 * Carries a user id, a monPad and an entType as PlayerDeath.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponsePlayerDeath : Response
{
    public int userID;
    public int monPad;
    public int entType;

    public ResponsePlayerDeath() => Cmd = "PlayerDeath";
}
