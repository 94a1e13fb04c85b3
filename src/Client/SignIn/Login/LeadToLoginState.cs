using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>The overlay "Login": switches to the login screen and closes.</summary>
public sealed class LeadToLoginState : Component
{
    // In the next frame, because the overlays are still changing.
    protected override void OnEnabled() => Host.Current.Post(() =>
    {
        if (UIManager.IsShown("Login")) UIManager.Exit();
        StateManager.ChangeState("Login");
    });
}
