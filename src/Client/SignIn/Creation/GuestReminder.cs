using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>Warns a guest whose password is not stored that the hero will be lost, as soon as there is something to lose.</summary>
public sealed class GuestReminder : Component
{
    /// <summary>Whether guests need their password to come back to this server.</summary>
    public static bool IsNeeded { get; set; } = true;

    protected override void OnEnabled() => Run(Remind());

    static bool HasEarned => Entity.myPlayerData.Info is { Exp: > 0 } && Entity.mainPlayer is not { currentState: Entity.State.Combat };

    static IEnumerator<Wait> Remind()
    {
        yield return Wait.Until(static () => HasEarned && InputManager.InputEnabled && !UIManager.IsAnyShown);
        if (!IsNeeded || Entity.myPlayerData.Info is not { IsGuest: true } || UILogin.IsRemembered) yield break;
        UIConfirmation.Ask("Keep your hero", "This device cannot keep a guest's password. When you close the game, your hero is lost. "
            + "Would you like to create an account now?",
            "Yes", static () => UIManager.ChangeState("GuestUpgrade"), "No", unexpected: true);
    }
}
