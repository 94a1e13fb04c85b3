using Everglow.AudioFx;
using Everglow.Core.States;
using Everglow.Ui.Windows;
using Newtonsoft.Json;

namespace Everglow.Core;

/// <summary>Signs in through the web and leads on.</summary>
public sealed class UILoginActions : Component
{
    /// <summary>After the next sign-in the server list comes at once.</summary>
    public static bool JumpServer;

    WebCom? webCom;

    public RequestLogin? requestLogin { get; private set; }

    public WebCom Login(string user, string password)
    {
        webCom = new WebCom();
        webCom.LoadCompleted += onWebDataReceived;
        webCom.SendData(new WebComData
        {
            URI = Main.WebApiURL + "login/noweverglow",
            Payload = [new("user", user), new("pass", password), new("option", "2"), new("everglowVersion", Main.Version)],
        });
        return webCom;
    }

    public void onWebDataReceived(WebCom request)
    {
        try
        {
            var data = JsonConvert.DeserializeObject<LoginData>(request.receivedText, Wire.serializersetting) ?? throw new JsonException("the reply is empty");
            if (!data.bSuccess)
            {
                UIMessageBox.ShowError(Util.Util.RemoveHtmlTags(data.sMsg ?? ""));
                return;
            }
            SessionState.LoginData = data;
            if (data.servers == null) return;
            string token = data.account!.sToken ?? "";
            if (DataManager.Instance is { } manager) manager.Token = token;
            Game.requestLogin = requestLogin = new RequestLogin(data.account.unm ?? "", token);
            bool jumps = JumpServer;
            JumpServer = false;
            StateManager.ChangeState(jumps ? "ServerSelect" : "CharSelect");
        }
        catch (Exception error)
        {
            Log.Error(error.Message);
            UIMessageBox.ShowError("Error Parsing Login Data Please try again later.");
        }
    }

    protected override void OnDisabled()
    {
        if (webCom != null) webCom.LoadCompleted -= onWebDataReceived;
        AudioManager.Stop(SoundChannel.Music);
    }
}
