/*
 * Carries a title and the CharID that goes with it as savePlayerTitle.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSavePlayerTitle : Response
{
    public int CharID;
    public string? Title;

    public ResponseSavePlayerTitle() => Cmd = "savePlayerTitle";
}
