/*
 * Leads to the state "ServerSelect" or "Login" when one of its two buttons is clicked while it is
 * enabled.
 */
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Toolbox;

/// <summary>A bar with the buttons to go on and to go back.</summary>
public sealed class UICharSelect : Component
{
    [Required] public Button buttonGo = null!;
    [Required] public Button buttonBack = null!;

    protected override void OnEnabled()
    {
        buttonGo.Clicked.Add(Go);
        buttonBack.Clicked.Add(Back);
    }

    protected override void OnDisabled()
    {
        // Undoes what OnEnabled added; otherwise listeners would pile up with each showing.
        buttonGo.Clicked.Remove(Go);
        buttonBack.Clicked.Remove(Back);
    }

    static void Go() => StateManager.ChangeState("ServerSelect");
    static void Back() => StateManager.ChangeState("Login");
}
