using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Switches the overlays: questions, messages and the loading screen, one at a time.</summary>
public sealed class UIManager : Singleton<UIManager>
{
    public const string UIPATH = "UI/";
    const float Rest = 3;
    /// <summary>More questions or messages do not wait: a crowd or a server could go on without end.</summary>
    const int MostWaiting = 20;

    public enum Labels
    {
        UILOGIN, UICHAT, UILOADER, UICONFIRM, UIMESSAGEBOX, UIQUESTS, UIRESPAWN, UICOMBATREWARD, UICOMBATQUESTITEMDROP, BLACKSCREEN,
        UIGUESTUPGRADE
    }

    /// <summary>What waits for its turn. Questions are forgotten with the visit; a message may tell why it has ended.</summary>
    [PerVisit] static readonly HashSet<string> questions = [];
    readonly HashSet<string> messages = [];
    /// <summary>Until when a player is left alone who has just fought, come back to life or declined something: the next blow may follow.</summary>
    [PerVisit] static float restsUntil;
    StateMachine? stateMachine;

    protected override void OnEnabled() => stateMachine = Object.Get<StateMachine>();

    /// <summary>Shows an overlay. A new question replaces the open one, which counts as declined.</summary>
    public static void ChangeState(string name)
    {
        if (Instance?.stateMachine is not { } machine) return;
        if (name == "Confirm" && machine.Current?.Name == "Confirm") machine.Exit();
        if (name == "Loader" && machine.Current?.Name == "Loader") UILoader.Instance?.Stay();
        machine.Change(name);
    }

    /// <summary>Closes the present overlay. A loading screen stays until it has been visible for a short time.</summary>
    public static void Exit()
    {
        if (Instance?.stateMachine is not { } machine) return;
        if (IsShown("Loader") && UILoader.Instance is { } loader) loader.Leave(machine.Exit);
        else machine.Exit();
    }

    /// <summary>Shows something once nothing else is shown. What waits already does not wait a second time.</summary>
    /// <param name="text">What the player will read.</param>
    /// <param name="interrupts">Whether it may come while he types or fights.</param>
    /// <param name="show">Shows it.</param>
    public static void ShowLater(string text, bool interrupts, Action show)
    {
        if (Instance is not { IsRunning: true } it) return;
        var waiting = interrupts ? it.messages : questions;
        if (waiting.Count < MostWaiting && waiting.Add(text)) it.Run(WaitForTurn(waiting, text, interrupts, show));
    }

    static IEnumerator<Wait> WaitForTurn(HashSet<string> waiting, string text, bool interrupts, Action show)
    {
        yield return Wait.Until(() => !waiting.Contains(text) || !IsAnyShown && (interrupts || !IsPlayerBusy));
        if (waiting.Remove(text)) show();
    }

    /// <summary>Whether the player fights, or has fallen and not come back yet.</summary>
    public static Func<bool> PlayerFights { get; set; } = static () => false;

    protected override void OnUpdate()
    {
        if (PlayerFights()) LeaveAlone();
    }

    /// <summary>Lets what would ask the player wait for a moment, in which he can do something himself.</summary>
    public static void LeaveAlone() => restsUntil = Host.Current.Clock.Now + Rest;

    /// <summary>Whether he watches a film, or waits for one.</summary>
    public static Func<bool> PlayerWatches { get; set; } = static () => false;

    /// <summary>Whether he has set out for another place: the loading screen would close what asks him meanwhile.</summary>
    public static Func<bool> PlayerTravels { get; set; } = static () => false;

    /// <summary>Whether the player types, watches a film, travels, fights or has just fought.</summary>
    public static bool IsPlayerBusy =>
        InputManager.IsTextInputFocused || PlayerWatches() || PlayerTravels() || PlayerFights() || Host.Current.Clock.Now < restsUntil;

    public static bool IsAnyShown => Instance?.stateMachine?.Current != null;

    public static bool IsShown(string name) => Instance?.stateMachine?.Current?.Name == name;

    /// <summary>Whether a question, a message or a form waits for the player.</summary>
    public static bool IsDialogOpen => UIConfirmation.instance != null || UIMessageBox.instance.IsAlive() || IsShown("GuestUpgrade");

    public static void InstantiateUI(string name)
    {
        if (Instance is { } manager && Library.Load<Template>(UIPATH + name)?.Instantiate(manager.Transform) is { } made) made.Name = name;
    }

    public static void HideUI(string name)
    {
        if (Scenes.Find(name) is { } found) found.IsActive = false;
    }

    public static void KillUI(string name)
    {
        if (Scenes.Find(name) is not { } found) return;
        Log.Info("FOUND " + name + "DESTROY");
        found.Destroy();
    }
}
