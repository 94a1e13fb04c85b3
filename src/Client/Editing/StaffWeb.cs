using System.Net;
using Everglow.Engine.Platform;

namespace Everglow.Editing;

/// <summary>Sends forms to the staff's part of the web API, with the login that "/dlogin" and "/dpass" have kept for this server.</summary>
public static class StaffWeb
{
    const string Login = "DLogin", Key = "DPassword";

    public static string Name
    {
        get => ServerStore.GetText(Login);
        set => ServerStore.SetText(Login, value);
    }

    /// <returns>Whether the key could be kept.</returns>
    public static bool KeepKey(string key) => ServerStore.SetSecret(Key, key);

    public static bool HasLogin => Name != "" && ServerStore.GetSecret(Key) != "";

    /// <param name="Text">What the server has answered.</param>
    /// <param name="Report">The same for staff and the log, or why there is no answer. The key never stands in it.</param>
    /// <param name="WantsLogin">Whether the login is missing, or the server has refused it.</param>
    /// <param name="IsMissing">Whether the server has said nothing.</param>
    public readonly record struct Answer(bool IsDone, string Text, string Report, bool WantsLogin = false, bool IsMissing = false);

    public static async Task<Answer> Send(string path, params IEnumerable<(string Name, string Value)> fields)
    {
        string key = Name == "" ? "" : ServerStore.GetSecret(Key);
        if (key == "") return new(false, "", "The staff login is missing.", true);
        var reply = await Http.PostForm(Main.WebApiURL + path,
            [new("staff", Name), new("s_key", key), .. fields.Select(static field => KeyValuePair.Create(field.Name, field.Value))]);
        // Some servers send back what they were sent.
        string report = reply.Text.Replace(key, "***").Replace(WebUtility.UrlEncode(key), "***");
        if (reply.Outcome == HttpOutcome.Ok) return new(true, reply.Text, report);
        bool isRefused = reply.Status is (int)HttpStatusCode.Unauthorized or (int)HttpStatusCode.Forbidden;
        return new(false, "", report != "" ? report : reply.Error ?? "The server does not answer.", isRefused,
            reply.Outcome == HttpOutcome.Connection);
    }
}
