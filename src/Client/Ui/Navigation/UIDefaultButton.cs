using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>The control that is selected first on a screen. The screen opened last decides.</summary>
public sealed class UIDefaultButton : Component
{
    static readonly string[] directions =
    [
        "dpad/up", "dpad/down", "dpad/left", "dpad/right", "leftStick/up", "leftStick/down", "leftStick/left", "leftStick/right"
    ];
    static readonly List<UIDefaultButton> stack = [];
    static SceneObject? lastLoggedSelection;

    public Control? defaultButton;
    public bool gamepadOnly;
    /// <summary>Restores a lost selection when the controller is moved.</summary>
    public bool reselectOnGamepadNav = true;
    public bool debugSelection;

    public static UIDefaultButton? Active
    {
        get
        {
            stack.RemoveAll(static it => !it.IsAlive());
            return stack.Count > 0 ? stack[^1] : null;
        }
    }

    [Bindable]
    public void SelectDefault()
    {
        if (!defaultButton.IsAlive() || gamepadOnly && !LastUsedInputDevice.IsGamepad || UiEvents.IsSelecting) return;
        Select(defaultButton);
    }

    /// <summary>Makes another control the first one, now and whenever the screen is shown again.</summary>
    public void Begin(Control control)
    {
        defaultButton = control;
        if (Active == this) SelectDefault();
    }

    /// <summary>Selects a control; a text field can be typed into at once, unless that would open an on-screen keyboard.</summary>
    internal static void Select(Control control)
    {
        if (control is TextInput field && !Platform.IsMobile) field.Activate();
        else UiEvents.Selected = control.Object;
    }

    protected override void OnEnabled()
    {
        stack.Add(this);
        Run(SelectSoon());
    }

    IEnumerator<Wait> SelectSoon()
    {
        yield return Wait.NextFrame;
        SelectDefault();
    }

    protected override void OnDisabled()
    {
        stack.Remove(this);
        Active?.SelectDefault();
    }

    protected override void OnUpdate()
    {
        if (reselectOnGamepadNav && defaultButton is { IsUsable: true } && Active == this) Reselect();
        if (debugSelection) LogSelection();
    }

    void Reselect()
    {
        if (UiEvents.Selected is { IsActiveInScene: true } || Devices.Gamepad is not { } pad) return;
        bool isPushed = false;
        foreach (string direction in directions) isPushed |= pad[direction].Take();
        if (isPushed) SelectDefault();
    }

    static void LogSelection()
    {
        var selected = UiEvents.Selected;
        if (selected == lastLoggedSelection) return;
        lastLoggedSelection = selected;
        Log.Info(selected == null ? "[UIDefaultButton] Selection cleared (nothing selected)"
            : "[UIDefaultButton] Selected: " + selected.Path);
    }
}
