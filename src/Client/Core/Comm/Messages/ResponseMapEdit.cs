/*
 * Carries a success flag and an optional text as EditResponse.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMapEdit : Response
{
    public bool success;
    public string? msg;

    public ResponseMapEdit() => Cmd = "EditResponse";
}
