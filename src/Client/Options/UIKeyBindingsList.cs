/*
 * Builds one row for each key binding by cloning a template, and keeps the rows in step with the
 * bindings and the device in use. Build finds the template and puts this component on its parent;
 * BuildRows then makes the rows and one more for the reset. Events about devices and settings lead
 * to RefreshAll, which rereads each row from KeyBindings. A row can show a message for a short
 * time, and RefreshRow leaves its text alone until ClearMessage.
 */
using Everglow.Engine.Input;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Options;

/// <summary>The list of keys, or of a controller's buttons, in the options window.</summary>
public sealed partial class UIKeyBindingsList : Component
{
    const float MessageSeconds = 1.5f;

    readonly List<UIKeyBindingRow> rows = [];
    /// <summary>
    /// While messageRow is set, its value text belongs to the message and not to the binding.
    /// </summary>
    UIKeyBindingRow? template, messageRow;
    GamepadIconResolver? resolver;
    Routine? messageRoutine;
    /// <summary>
    /// Set by the first BuildRows even if it makes no rows, so a repeated Build returns the same
    /// list without doubling them.
    /// </summary>
    bool built;

    static bool GamepadMode => Devices.Gamepad != null && LastUsedInputDevice.IsGamepad;
    /// <summary>
    /// Whether rows show and capture buttons. With a controller in use but no bindings available
    /// for it, they stay with keys.
    /// </summary>
    static bool GamepadFace => GamepadMode && KeyBindings.GamepadBindingsAvailable;

    /// <summary>Creates the list in an options window that has the template of its rows.</summary>
    public static UIKeyBindingsList? Build(SceneObject? optionsRoot)
    {
        if (optionsRoot == null) return null;
        if (optionsRoot.GetBelow<UIKeyBindingRow>(true) is not { } row)
        {
            Log.Warning("UIKeyBindingsList: no UIKeyBindingRow template found under the Options window - key binding list not built.");
            return null;
        }
        if (row.Transform.Parent is not { } parent) return null;
        var list = parent.Object.Get<UIKeyBindingsList>() ?? parent.Object.Add<UIKeyBindingsList>();
        list.BuildRows(row);
        return list;
    }

    void BuildRows(UIKeyBindingRow model)
    {
        if (built) return;
        (built, template, model.Object.IsActive) = (true, model, false);
        // A phone has no keys to choose unless a keyboard is plugged in.
        bool hasKeys = HUDManager.instance is not { isMobile: true } || Devices.HasKeyboard;
        if (model.sectionHeader.IsAlive()) model.sectionHeader.IsActive = hasKeys;
        if (!hasKeys) return;
        // The saved bindings are applied before the rows read them.
        KeyBindings.ApplyAll();
        foreach (var entry in KeyBindings.Entries) MakeRow(model, entry);
        MakeRow(model, null);
        RefreshAll();
    }

    void MakeRow(UIKeyBindingRow model, KeyBindingEntry? entry)
    {
        // The template is inactive by now; the copy is switched on only after it has its entry.
        var made = model.Object.Clone(model.Transform.Parent);
        made.Name = "KeyBindingRow_" + (entry?.Id ?? "Reset");
        var row = made.Get<UIKeyBindingRow>()!;
        row.Entry = entry;
        made.IsActive = true;
        // Asks for the last place, so the rows follow the order of KeyBindings.Entries and the
        // reset row ends the list.
        made.Transform.Index = int.MaxValue;
        row.Pressed?.Clicked.Add(() => OnRowClicked(row));
        rows.Add(row);
    }

    /// <summary>
    /// Looks in the template, then below this object, then below the options manager. A null result
    /// is not kept, so the next call searches again.
    /// </summary>
    GamepadIconResolver? Resolver => resolver ??= template.OrNull()?.iconResolver
        ?? (Object.GetBelow<ControllerTypeSelector>(true)
            ?? Object.GetAbove<UIOptionsManager>()?.Object.GetBelow<ControllerTypeSelector>(true))?.resolver;

    protected override void OnEnabled()
    {
        Hear(LastUsedInputDevice.Changed, OnDeviceSwitched);
        Hear(SettingsManager.ControllerTypeUpdated, RefreshAll);
        Hear(SettingsManager.CustomEmoteUpdated, RefreshAll);
        Hear(SettingsManager.AllReset, RefreshAll);
        Hear(Devices.Changed, OnDeviceChange);
        RefreshAll();
    }

    protected override void OnDisabled()
    {
        // Lowers IsListening at once, since a disabled list cannot count on another OnUpdate to do
        // it.
        StopListening(true);
    }

    /// <summary>
    /// The flag is static and outlives this list, so it must not stay raised.
    /// </summary>
    protected override void OnDestroyed() => KeyBindings.IsListening = false;

    void OnDeviceSwitched()
    {
        // The prompt and the capture differ between keys and buttons, so a switch ends the
        // listening.
        if (listening != null) StopListening(false);
        RefreshAll();
    }

    void OnDeviceChange((Device Device, bool Came) it)
    {
        if (it.Device is Gamepad) RefreshAll();
    }

    public void RefreshAll()
    {
        foreach (var row in rows) RefreshRow(row);
    }

    /// <summary>
    /// With keys each living row is shown. With a controller, an action that has no control there
    /// is hidden, but the reset row stays.
    /// </summary>
    public void RefreshRow(UIKeyBindingRow row)
    {
        if (!row.IsAlive()) return;
        bool isGamepad = GamepadFace;
        string? control = isGamepad ? KeyBindings.GamepadControlOf(row.Entry) : null;
        bool isShown = !isGamepad || row.Entry == null || control != null;
        row.Object.IsActive = isShown;
        // A row with a message still follows the visibility above, but keeps its text.
        if (!isShown || row == messageRow) return;
        row.SetName(row.Entry?.DisplayName ?? row.resetRowName);
        // SetGlyph returns false when it has neither icon nor name to show, and the name then goes
        // into the plain value text.
        if (row.Entry is not { } entry) row.SetValue(row.resetRowValue, row.valueColor);
        else if (!isGamepad) row.SetValue(KeyBindings.DisplayName(entry.CurrentKey), row.valueColor);
        else if (!row.SetGlyph(Resolver?.GetSprite(control!), KeyBindings.GamepadDisplayName(control), row.valueColor))
            row.SetValue(KeyBindings.GamepadDisplayName(control), row.valueColor);
    }

    public void ShowMessage(UIKeyBindingRow? row, string? text, Color colour)
    {
        if (row == null || string.IsNullOrEmpty(text)) return;
        // Gives the earlier row its binding back before messageRow is overwritten.
        ClearMessage();
        messageRow = row;
        row.SetValue(text, colour);
        messageRoutine = Run(HideMessage());
    }

    IEnumerator<Wait> HideMessage()
    {
        yield return Wait.RealSeconds(MessageSeconds);
        // Cleared first, so that ClearMessage does not stop the routine it is called from.
        messageRoutine = null;
        ClearMessage();
    }

    public void ClearMessage()
    {
        messageRoutine?.Stop();
        // The field is emptied before RefreshRow, which would otherwise skip this row and leave
        // the message standing.
        var row = messageRow;
        (messageRoutine, messageRow) = (null, null);
        if (row != null) RefreshRow(row);
    }
}
