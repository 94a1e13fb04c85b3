using Everglow.Core.Util;
using Everglow.Engine.Ui;

namespace Everglow.Core.States;

/// <summary>Owns the screens: login, characters, servers and the game itself.</summary>
public sealed class StateManager : Singleton<StateManager>
{
    public Canvas? UICanvas;
    public StateMachine? stateMachine;

    protected override void OnCreated()
    {
        base.OnCreated();
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
    }

    /// <summary>Goes to another screen.</summary>
    public static void ChangeState(string name) => Instance?.stateMachine?.Change(name);
}
