using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>The overlay "Login": it leads to the sign-in and is gone.</summary>
public sealed class LeadToLoginState : Component
{
    // Not while the overlays are still changing.
    protected override void OnEnabled() => Host.Current.Post(() =>
    {
        if (UIManager.IsShown("Login")) UIManager.Exit();
        StateManager.ChangeState("Login");
    });
}
