/*
 * Carries the result of a login as loginResponse: the success flag, the user and several texts.
 * serverTime stays a string here and is not parsed.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseLogin : Response
{
    public bool Success;
    public int UserID;
    public string? Username;
    public string? serverTime;
    public string? MOTD;
    public string? info;
    public string? failMessage;
    public string? TestResponse;
    public bool CannedChat;

    public ResponseLogin() => Cmd = "loginResponse";
}
