using Everglow.Core.Util;

namespace Everglow.Ui.Windows;

/// <summary>Owns the overlays: questions, messages and the loading screen, one at a time.</summary>
public sealed class UIManager : Singleton<UIManager>
{
    public const string UIPATH = "UI/";

    public enum Labels { UILOGIN, UICHAT, UILOADER, UICONFIRM, UIMESSAGEBOX, UIQUESTS, UIRESPAWN, UICOMBATREWARD, UICOMBATQUESTITEMDROP, BLACKSCREEN, UIGUESTUPGRADE }

    StateMachine? stateMachine;

    protected override void OnEnabled() => stateMachine = Object.Get<StateMachine>();

    /// <summary>
    /// Shows an overlay. A new question takes the place of the one that is open, which counts as declined; a new message waits until the open one was read.
    /// </summary>
    public static void ChangeState(string name)
    {
        if (Instance?.stateMachine is not { } machine) return;
        string? current = machine.Current?.Name;
        if (name is "Message" or "MessageOverlay" && current is "Message" or "MessageOverlay" && UIMessageBox.AddToOpen()) return;
        if (name == current && name != "Loader") machine.Exit();
        machine.Change(name);
    }

    /// <summary>Closes the overlay that is shown.</summary>
    public static void Exit() => Instance?.stateMachine?.Exit();

    public static bool IsShown(string name) => Instance?.stateMachine?.Current?.Name == name;

    public static void InstantiateUI(string name)
    {
        if (Instance is { } manager && Templates.Make(UIPATH + name, manager.Transform) is { } made) made.Name = name;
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
