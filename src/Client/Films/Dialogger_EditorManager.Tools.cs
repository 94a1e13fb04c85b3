using Everglow.Editing;
using Everglow.Engine.Platform;
using Everglow.Ui;
using Newtonsoft.Json;

namespace Everglow.Films;

// What is needed less often.
public sealed partial class Dialogger_EditorManager
{
    const string AdminURL = "AdminWebSiteURL", Numbers = "/Everglow/Monsters";

    /// <summary>Two panels over the work, of which one is shown at a time.</summary>
    [Required] public SceneObject options = null!, rellsTools = null!;

    [Bindable] public void Button_ShowOptions() => (options.IsActive, rellsTools.IsActive) = (!options.IsActive, false);
    [Bindable] public void Button_ShowRellsTools() => (options.IsActive, rellsTools.IsActive) = (false, !rellsTools.IsActive);
    [Bindable] public void Button_HideOptions() => options.IsActive = false;
    [Bindable] public void Button_HideRellsTools() => rellsTools.IsActive = false;

    [Bindable] public void ClearFader() => player.fader.Cut(false);

    [Bindable]
    public void CopyToClipboard()
    {
        Settle();
        Desktop.Clipboard = Written();
        Tell("copied as text");
    }

    [Bindable] public void ClearCache() => Tell(Settings.ClearCache.Clear() ? "Cache Cleared" : "Could not clear cache");

    /// <summary>Opens the list of monsters on the staff's website, where their numbers stand.</summary>
    [Bindable]
    public void OpenNPCDatabase()
    {
        if (ServerStore.GetText(AdminURL) is { Length: > 0 } chosen) Desktop.Open(chosen.TrimEnd('/') + Numbers);
        else if (WebEditButton.BaseURL == "") AskAdminURL(OpenNPCDatabase);
        else WebPages.Visit(WebEditButton.BaseURL.TrimEnd('/') + Numbers);
    }

    [Bindable] public void LoginData() => SignIn();

    /// <param name="then">What staff have wanted to do with the login.</param>
    void SignIn(Action? then = null) => Dialogger_ValueBoxManager.AskLogin("User", "API Key", StaffWeb.Name, (name, key) =>
    {
        StaffWeb.Name = name;
        if (key != "" && !StaffWeb.KeepKey(key)) Warn("The key could not be kept.");
        else
        {
            Tell("Login Credentials set");
            then?.Invoke();
        }
    });

    [Bindable]
    public void OpenAdminURLBox() => AskAdminURL(static () => { });

    /// <summary>Asks for the address of the staff's website. That of its list of numbers will do as well.</summary>
    static void AskAdminURL(Action then)
    {
        string known = WebEditButton.BaseURL.TrimEnd('/'), usual = known == "" ? $"{Main.BaseURL}staff" : known;
        Dialogger_ValueBoxManager.CallValueBox("Admin URL", usual, address =>
        {
            address = address.Trim().TrimEnd('/');
            if (address == "") address = usual;                        // which stands there in grey
            if (address.EndsWith(Numbers, StringComparison.Ordinal)) address = address[..^Numbers.Length];
            // That of this server is known, and may be another one next time.
            ServerStore.SetText(AdminURL, address == known ? "" : address);
            then();
            return true;
        }, ServerStore.GetText(AdminURL));
    }
}
