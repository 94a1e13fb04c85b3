/*
 * Turns the server's answer to a sign-in into client state. Execute either raises loginError and
 * shows the reason, leaving MainLogin as it was, or keeps this object as MainLogin and passes the
 * server's time on.
 */
using Everglow.Ui;

namespace Everglow.Entities;

public sealed class ResponseLogin : Response
{
    /// <summary>
    /// A 12-hour clock with its marker: 07:05:00 PM is read as 19:05.
    /// </summary>
    public const string ServerTimeFormat = "yyyy-MM-dd hh:mm:ss tt";

    /// <summary>The last successful sign-in.</summary>
    [PerVisit] public static ResponseLogin? MainLogin;
    /// <summary>Raised with the reason when a sign-in is refused.</summary>
    public static Signal<string> loginError { get; } = new();

    public bool Success;
    public int UserID;
    public string? Username;
    public string? serverTime;
    public string? MOTD;
    public string? info;
    public string? failMessage;
    /// <summary>The address of the staff's website.</summary>
    public string? TestResponse;
    public bool CannedChat;

    public ResponseLogin() => Cmd = "loginResponse";

    public override void Execute()
    {
        // Runs before the check, so a refusal replaces the address too.
        WebEditButton.BaseURL = TestResponse ?? "";
        if (!Success)
        {
            string why = string.IsNullOrWhiteSpace(failMessage) ? "The server has refused the sign-in." : failMessage;
            loginError.Raise(why);
            UILoader.Instance?.ErrorOut(why);
            return;
        }
        MainLogin = this;
        // A missing or unreadable time is passed on as null and does not stop the sign-in.
        ServerTime.CaptureFromLogin(DateTime.TryParseExact(serverTime, ServerTimeFormat, null, DateTimeStyles.None, out var time)
            ? time : null);
        UILoader.LoadingProgressMsg = "Logging in";
    }
}
