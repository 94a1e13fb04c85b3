using Everglow.Engine.Text;
using Everglow.Settings;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.SignIn;

/// <summary>One server in the list.</summary>
public sealed class UIServerButton : Component
{
    static readonly Dictionary<string, string> Languages = new() { ["en"] = "English" };

    /// <summary>The templates that are needed when the player enters the world.</summary>
    static readonly string[] Arrival = ["UI/_HUDPrefabs/HUDCanvasMobile", "UI/UIChat", "Prefab/NPCButton"];

    /// <summary>Allows one attempt to connect at a time.</summary>
    public static bool enableLogin = true;

    [Required] public TextLabel ServerName = null!;
    [Required] public TextLabel Language = null!;
    [Required] public TextLabel Users = null!;

    string IP = "";
    int Port;

    public void initServerData(string name, string language, int users, string ip, int port)
    {
        (ServerName.Text, Language.Text, Users.Text) = (name, Languages.GetValueOrDefault(language, language), users.ToString());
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
        // The overlay has to be drawn before connecting, which may block the main thread for a while.
        UIManager.ChangeState("Loader");
        Ahead.Run(PrepareArrival);
        Run(Connect());
    }

    /// <summary>
    /// Loads the templates that are needed first in the world, and decompresses their
    /// textures; unused ones are released again after a while.
    /// </summary>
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
