using Everglow.Editing;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Staff;
using Everglow.World;

namespace Everglow.Tools;

// The chosen pad: its place, its cell and where it faces.
public sealed partial class NPCEdit
{
    /// <summary>How far one press moves a pad.</summary>
    public float PositionIncrement = 0.01f;

    [Required] public SceneObject frameAndPosition = null!, addMonsterPanel = null!, padStats = null!, resetPositionDirectionFrame = null!;
    [Required] public PropertyRow xText = null!, yText = null!;
    [Required] public ComboBox frameDropdown = null!, dirDropdown = null!;
    [Required] public Button resetFrameButton = null!, resetDirButton = null!, padDeleteButton = null!, SaveBtn = null!;

    string SelectedFrame => frameDropdown.Options[frameDropdown.Value].Text;

    void WirePadFields()
    {
        xText.Edited.Add(() => OnPadFieldChanged(static (pad, it) => pad.X = it.xText.Number()));
        yText.Edited.Add(() => OnPadFieldChanged(static (pad, it) => pad.Y = it.yText.Number()));
        frameDropdown.Changed.Add(_ => OnPadFieldChanged(static (pad, it) => pad.Frame = it.SelectedFrame));
        dirDropdown.Changed.Add(_ => OnPadFieldChanged(static (pad, it) => pad.Direction = (Entity.Direction)it.dirDropdown.Value));
        resetFrameButton.Clicked.Add(ResetFrame);
        resetDirButton.Clicked.Add(ResetDirection);
    }

    void ListFrames() => frameDropdown.SetOptions((Area.currentArea?.Cells.Keys ?? Enumerable.Empty<string>())
        .Concat(pads.Select(static pad => pad.OriginalFrame)).Where(static name => name != "").Distinct()
        .Order(StringComparer.OrdinalIgnoreCase));

    /// <summary>Takes over what stands in a field.</summary>
    void OnPadFieldChanged(Action<PadData, NPCEdit> take)
    {
        if (pad == null) return;
        pad.Remember();
        take(pad.Pad, this);
        RefreshPadChanges();
    }

    /// <summary>Changes the pad without its fields, which then show it.</summary>
    void Change(Action<PadListItem> change)
    {
        if (pad == null) return;
        pad.Remember();
        change(pad);
        SetupPad();
        RefreshPadChanges();
    }

    void SetupPad()
    {
        ShowPadPanels(pad != null && monster == null);
        if (pad is not { Pad: var it } || monster != null) return;
        padDeleteButton.Text = pad.IsNew ? "Delete Pad" : $"Delete Pad: {it.ID}";
        Show(xText, it.X, pad.OriginalX);
        Show(yText, it.Y, pad.OriginalY);
        dirDropdown.SetSilently((int)it.Direction);
        SetFrameDropdown(it.Frame);
        monIDInput.Show("");
    }

    void ShowPadPanels(bool padSelected)
    {
        frameAndPosition.IsActive = padStats.IsActive = padSelected;
        addMonsterPanel.IsActive = padSelected && !pad!.IsNew;
    }

    /// <summary>A pad without a cell has none until somebody chooses one.</summary>
    void SetFrameDropdown(string? frame) => frameDropdown.SetSilently(frameDropdown.Options.FindIndex(option => option.Text == frame));

    void Show(PropertyRow row, float value, float original)
    {
        row.Show(FieldValue.Write(value));
        if (pad!.IsNew) row.SetUsual();
        else row.SetUsual(FieldValue.Write(original));
    }

    [Bindable] public void IncreaseXPosition() => Change(it => it.Pad.X += PositionIncrement);
    [Bindable] public void DecreaseXPosition() => Change(it => it.Pad.X -= PositionIncrement);
    [Bindable] public void IncreaseYPosition() => Change(it => it.Pad.Y += PositionIncrement);
    [Bindable] public void DecreaseYPosition() => Change(it => it.Pad.Y -= PositionIncrement);
    void ResetFrame() => Change(static it => it.PutFrameBack());
    void ResetDirection() => Change(static it => it.Pad.Direction = it.OriginalDirection);
    [Bindable] public void ResetFrameDirectionPosition() => Change(static it => it.PutBack());

    [Bindable]
    public void MoveToMeClick()
    {
        if (Entity.mainPlayer is { } me) Change(it => (it.Pad.X, it.Pad.Y, it.Pad.Direction) = (Neat(me.X), Neat(me.Y), me.direction));
    }

    /// <summary>Who has walked stands at -7.999999, and would read that in the field.</summary>
    static float Neat(float place) => MathF.Round(place, 2);

    /// <summary>Begins a pad where the player stands.</summary>
    [Bindable]
    public void AddNewPad()
    {
        if (Entity.mainPlayer is not { } me) return;
        var here = new PadData { X = Neat(me.X), Y = Neat(me.Y), Direction = me.direction, Frame = me.Frame };
        var made = pads.Find(one => one.IsNew && one.StandsLike(here));        // a second press makes no second one
        if (made == null) pads.Add(made = new(here));
        ListPads();
        Select(made);
        ScrollRowIntoView(made);
    }

    [Bindable]
    public void DeletePad()
    {
        if (pad is not { Pad.ID: var id } it) return;
        if (it.IsNew) AskToChange("Delete Pad", "Delete this new pad?", false, "", () => Remove(it));
        else AskToChange("Delete Pad", $"Delete pad {id}?", HasUnsavedPadChanges(pad), PadDeleteReloadWarning,
            () => Send(new RequestMonDelete($"{id}"), Discard));
    }

    void Remove(PadListItem it)
    {
        pads.Remove(it);
        ListPads();
        Select(null);
    }
}
