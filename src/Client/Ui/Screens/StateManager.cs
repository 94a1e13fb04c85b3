using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Switches the screens: login, characters, servers and the game itself.</summary>
public sealed class StateManager : Singleton<StateManager>
{
    public Canvas? UICanvas;
    public StateMachine? stateMachine;

    /// <summary>Switches to another screen, with a fade.</summary>
    public static void ChangeState(string name)
    {
        if (Instance?.stateMachine is not { } machine) return;
        if (machine.Current?.Name != name) Curtain.Draw();
        machine.Change(name);
    }
}
