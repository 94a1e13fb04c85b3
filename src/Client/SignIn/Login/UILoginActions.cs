using Everglow.Audio;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.SignIn;

/// <summary>Signs in through the web API and goes on to the next screen.</summary>
public sealed class UILoginActions : Component
{
    /// <summary>Whether the next sign-in goes straight to the server list.</summary>
    public static bool JumpServer { get => SessionState.JumpsToServers; set => SessionState.JumpsToServers = value; }

    WebCom? webCom;

    /// <summary>Follows when the server accepts the name and password that were sent last.</summary>
    public Action? Accepted { get; set; }

    public RequestLogin? requestLogin { get; private set; }

    public WebCom Login(string user, string password)
    {
        Forget();
        webCom = new WebCom { Answer = typeof(LoginData), LoadCompleted = onWebDataReceived };
        webCom.SendData(SignIn(user, password));
        return webCom;
    }

    internal static WebComData SignIn(string user, string password) => new()
    {
        URI = Main.WebApiURL + "login/noweverglow",
        Payload = [new("user", user), new("pass", password), new("option", "2"), new("everglowVersion", Main.Version)],
    };

    public void onWebDataReceived(WebCom request)
    {
        var data = request.Read<LoginData>();
        if (data is { bSuccess: false, sMsg.Length: > 0 })
        {
            UIMessageBox.ShowError(Util.RemoveHtmlTags(data.sMsg));
            return;
        }
        if (data is not { bSuccess: true, account: { } account } || request.LeftOut > 0 && LacksWhatPlayersNeed(data))
        {
            UIMessageBox.ShowError("Error Parsing Login Data Please try again later.");
            return;
        }
        Accepted?.Invoke();
        SessionState.LoginData = data;
        if (data.servers == null)
        {
            UIMessageBox.ShowError("No servers available");
            return;
        }
        string token = account.sToken ?? "";
        if (DataManager.Instance is { } manager) manager.Token = token;
        Game.requestLogin = requestLogin = new RequestLogin(account.unm ?? "", token);
        bool jumps = JumpServer;
        JumpServer = false;
        StateManager.ChangeState(jumps ? "ServerSelect" : "CharSelect");
    }

    /// <summary>Whether data is missing without which the game cannot run.</summary>
    static bool LacksWhatPlayersNeed(LoginData data) =>
        data.account is not { unm: not null, sToken: not null, chars: null or { Count: > 0 } } || data.servers is { Count: 0 }
            || data is { bundles: not null, Characters_Bundle: null };

    /// <summary>Makes a late answer to an earlier press ineffective.</summary>
    void Forget()
    {
        if (webCom != null) (webCom.LoadCompleted, webCom.onError) = (null, null);
        (webCom, Accepted) = (null, null);
    }

    protected override void OnDisabled()
    {
        Forget();
        AudioManager.Stop(SoundChannel.Music);
    }
}
