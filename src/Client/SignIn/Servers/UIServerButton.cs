using Everglow.Engine.Text;
using Everglow.Settings;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.SignIn;

/// <summary>One server of the list.</summary>
public sealed class UIServerButton : Component
{
    static readonly Dictionary<string, string> Languages = new() { ["en"] = "English" };

    /// <summary>What appears when the player enters the world.</summary>
    static readonly string[] Arrival = ["UI/_HUDPrefabs/HUDCanvasMobile", "UI/UIChat", "Prefab/NPCButton"];

    /// <summary>One attempt to connect at a time.</summary>
    public static bool enableLogin = true;

    [Required] public TextLabel ServerName = null!;
    [Required] public TextLabel Language = null!;
    [Required] public TextLabel Users = null!;

    string IP = "";
    int Port;

    public void initServerData(string name, string language, int users, string ip, int port)
    {
        (ServerName.Text, Language.Text, Users.Text) = (name, Languages.GetValueOrDefault(language, language), users.ToString(CultureInfo.InvariantCulture));
        (IP, Port) = (ip, port);
    }

    public void StoreServerName() => Game.serverName = ServerName.Text;

    [Bindable]
    public void Click()
    {
        if (!enableLogin) return;
        enableLogin = false;
        StoreServerName();
        UILoader.LoadingProgressMsg = "Logging onto " + ServerName.Text;
        SettingsManager.ServerName.Set(ServerName.Text, true, true, true);
        // The overlay must be seen before connecting, which may take a moment of the main thread.
        UIManager.ChangeState("Loader");
        Task.Run(PrepareArrival);
        Run(Connect());
    }

    /// <summary>Reads what the player will see first in the world, and unpacks its pictures; those rest when nobody draws them for a while.</summary>
    public static void PrepareArrival()
    {
        foreach (string template in Arrival) Library.Prepare(template);
    }

    IEnumerator<Wait> Connect()
    {
        yield return Wait.Seconds(0.5f);
        Tellum.Instance?.connect(IP, Port, 0);
    }
}
