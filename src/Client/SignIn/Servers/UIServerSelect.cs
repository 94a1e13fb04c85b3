/*
 * Lists the servers that the account may enter and moves on to the game once a connection is up.
 * OnEnabled fills the rows from SessionState.LoginData; a refresh puts a newly fetched list there
 * and runs the same refreshServerList, so both ways share one filter and one head count.
 * Tellum.Connected leads to zadConnected, which changes the state to Game or shows why that was
 * not possible. The countdown and the removal of error texts are routines, which OnDisabled stops.
 */
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.SignIn;

/// <summary>The list of servers.</summary>
public sealed class UIServerSelect : Component
{
    /// <summary>Connects to <see cref="selectedServer"/> as soon as it is listed.</summary>
    public static bool AutoLogin;
    /// <summary>
    /// Looked up with IndexOf in the filtered list, so it must equal an entry there for AutoLogin
    /// to find it.
    /// </summary>
    public static ServerSelectData? selectedServer;

    [Required] public Button buttonBack = null!;
    [Required] public Button buttonRefresh = null!;
    [Required] public Transform serverList1 = null!;
    [Required] public TextLabel ErrorText = null!;
    public TextLabel? RefreshText;

    /// <summary>
    /// False from a click on refresh until CoolDown has run out; RefreshServersClick does nothing
    /// in between.
    /// </summary>
    bool refreshReady = true;
    int totalPlayersOnline;

    protected override void OnEnabled()
    {
        UIManager.Exit();
        ErrorText.Text = "";
        UIServerButton.enableLogin = true;
        buttonBack.Clicked.Add(ClickedBack);
        refreshServerList();
        Hear(Tellum.Connected, zadConnected);
    }

    protected override void OnDisabled()
    {
        buttonBack.Clicked.Remove(ClickedBack);
        StopRoutines();
    }

    public void refreshServerList()
    {
        // Without login data or an account the access counts as 0, which leaves the servers with
        // an AccessLevel of 0 or less.
        int access = SessionState.LoginData?.account?.iAccess ?? 0;
        List<ServerSelectData> servers = [.. (SessionState.LoginData?.servers ?? []).Where(server => server.AccessLevel <= access)];
        ShowServers(servers);
        totalPlayersOnline = 0;
        foreach (var server in servers) totalPlayersOnline += server.playerCount;
        UpdateRefreshText(0);
        ErrorText.Text = servers.Count == 0 ? "No servers available" : "";
        if (Rows?.RowOf(0)?.Get<Control>() is { } first) Object.Get<UIDefaultButton>()?.Begin(first);
        // IndexOf gives -1 for a server that is gone or filtered out, and the method ends here;
        // past this line chosen is a valid row number.
        if (!AutoLogin || selectedServer == null || servers.IndexOf(selectedServer) is not (>= 0 and var chosen)) return;
        Rows?.ScrollTo(chosen);
        Rows?.RowOf(chosen)?.Get<UIServerButton>()?.Click();
    }

    RowList? Rows => serverList1.Object.GetAbove<RowList>();

    void ShowServers(List<ServerSelectData> servers) => Rows?.Show(servers, static (row, server) => row.Get<UIServerButton>()!
        .initServerData(server.Name ?? "", server.Language ?? "", server.playerCount, server.IP ?? "", server.Port));

    void UpdateRefreshText(int countdown)
    {
        if (RefreshText == null) return;
        // "N0" groups the digits by the current culture, so 12345 may read 12,345.
        string text = $"<color=white>{totalPlayersOnline.ToString("N0")}</color> Players Online";
        RefreshText.Text = countdown > 0 ? $"{text} ({countdown})" : text;
    }

    [Bindable]
    public void RefreshServersClick()
    {
        if (!refreshReady) return;
        // Empties the rows at once; they fill again when the reply has been read.
        ShowServers([]);
        refreshReady = false;
        Run(CoolDown());
        Refresh();
    }

    /// <summary>
    /// Shows 3, 2 and 1 for a second each, then allows the next refresh. It does not wait for the
    /// reply.
    /// </summary>
    IEnumerator<Wait> CoolDown()
    {
        buttonRefresh.Interactable = false;
        for (int left = 3; left > 0; left--)
        {
            UpdateRefreshText(left);
            yield return Wait.Seconds(1);
        }
        refreshReady = true;
        UpdateRefreshText(0);
        buttonRefresh.Interactable = true;
    }

    async void Refresh()
    {
        var reply = await Http.Get(Main.WebApiURL + "data/Servers?flavor=2");
        // The screen may have been destroyed or left during the await, and then its labels and
        // rows must not be touched.
        if (!this.IsAlive() || !IsRunning) return;
        string body = reply.Text;
        try
        {
            if (string.IsNullOrWhiteSpace(body)) throw new FormatException("there is no list");
            // Missing login data or an unreadable body throws here and ends in the message box
            // below.
            SessionState.LoginData!.servers = ServerSelectData.Parse(body);
            refreshServerList();
        }
        catch (Exception error)
        {
            Log.Error($"the list of servers cannot be read: {error.Message}");
            UIMessageBox.ShowError("Error Retrieving Server Info.: Please try again later!");
        }
    }

    [Bindable] public void ClickedBack() => StateManager.ChangeState("CharSelect");

    void zadConnected(string message)
    {
        Log.Info("Serverselect Received ZADConnected Message: " + message);
        if (Game.requestLogin == null)
        {
            ShowError("Error - Null Login Response");
            return;
        }
        Log.Info("SENDING LOGIN?");
        if (Tellum.Instance is { HasSocket: true })
        {
            UILoader.LoadingProgressMsg = "Connected!";
            if (UILoader.Instance is { } loader) loader.LoadingStatusTextBox.Text = "Connected!";
            StateManager.ChangeState("Game");
            return;
        }
        // The player stays on this screen after a failure, so login is enabled again, as in
        // OnEnabled.
        UIServerButton.enableLogin = true;
        Log.Info("Error - Null Socket");
        string? refusal = Tellum.Instance?.Refusal;
        ShowError(refusal ?? "Error - Null Socket");
        UILoader.Instance?.ErrorOut(refusal
            ?? "Error - Null Socket!\nThis server cannot be reached. Please try again later, or choose another one.");
    }

    /// <summary>
    /// The text vanishes after five seconds, unlike "No servers available", which refreshServerList
    /// sets directly.
    /// </summary>
    public void ShowError(string message)
    {
        ErrorText.Text = message;
        Run(ClearError());
    }

    IEnumerator<Wait> ClearError()
    {
        yield return Wait.Seconds(5);
        ErrorText.Text = "";
    }
}
