using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Client.Tests.Ui;

/// <summary>Questions and messages for a test without the whole game. They work a frame later.</summary>
static class Overlays
{
    public static void Make()
    {
        var overlays = new SceneObject("Overlays");
        overlays.Add<UiRect>();
        overlays.Add<Canvas>().Mode = CanvasMode.Overlay;
        foreach (string state in new[] { "Confirm", "Message", "MessageOverlay" }) new SceneObject(state, overlays.Transform).Add<UiRect>();
        overlays.Find("Confirm")!.Add<OverlayState>();
        foreach (string state in new[] { "Message", "MessageOverlay" })
            overlays.Find(state)!.Add<OverlayState>().prefabName = UIManager.Labels.UIMESSAGEBOX;
        overlays.Find("MessageOverlay")!.Get<OverlayState>()!.LoginOverlay = true;
        overlays.Add<StateMachine>();
        overlays.Add<UIManager>();
    }
}
