using Everglow.Editing;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Social;
using Everglow.Staff;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Tools;

/// <summary>The pads of the map: where they are, who stands there, and for whom. Staff save all changes at once.</summary>
[Window("UI/NPCEditor/NPCEditor", Access = Access.Staff, TakesKeys = true)]
public sealed partial class NPCEdit : UIWindow
{
    const string Question = "Pads of this map";
    const string MonsterReloadWarning = "Adding or deleting a monster forces the map to reload, losing all unsaved changes to pads.";
    const string PadDeleteReloadWarning = "Deleting a pad forces the map to reload, losing all unsaved changes to pads.";

    /// <summary>The pad that the next editor begins with; -1 for none.</summary>
    [field: PerVisit] public static int PadToSelectOnOpen { get; set; } = -1;

    [Required] public TextLabel WindowTitle = null!;
    [Required] public RowList padList = null!;
    /// <summary>Says what to do while nothing is chosen.</summary>
    [Required] public SceneObject hint = null!;

    List<PadListItem> pads = [];
    List<PadListEntry> entries = [];
    PadListItem? pad;
    PadListMonsterItem? monster;

    /// <summary>Whether the map is about to load again because a monster was removed here. Staff go on with the others.</summary>
    bool awaitsReload;

    /// <summary>What is not saved must not get lost when another window opens.</summary>
    public override bool KeepsWork => changes.IsChanged || awaitsReload || MayBeRefused;

    /// <summary>Other staff may have changed the map, which loads again then.</summary>
    public override bool OutlastsPlace => KeepsWork;

    /// <summary>Asks the server for the pads of this map. The editor opens with its answer.</summary>
    /// <param name="padID">The pad to begin with.</param>
    public static void Ask(int padID)
    {
        PadToSelectOnOpen = padID;
        PendingRequests.Send(new RequestGetMapSapwns());
    }

    /// <summary>The server opens the editor, with the pad of the target.</summary>
    [ChatCommand("npcedit")]
    static void HandleNpcEdit(string[] words)
    {
        PrepareNpcEditSelection();
        UIChatActions.Forward("npcedit", words);
    }

    static void PrepareNpcEditSelection() =>
        PadToSelectOnOpen = DevMode.IsOn && Entity.mainPlayer?.target is Monster { monMapID: > 0 and var pad } ? pad : -1;

    /// <summary>Opens the editor. One with unsaved changes keeps them.</summary>
    internal static void Open(ResponseMapPadData answer)
    {
        if (GameWindows.Find<NPCEdit>() is not { IsRunning: true } && Player.IsOutOfPlay) return;
        if (GameWindows.Find<NPCEdit>() is { changes.IsChanged: false } former) former.Finish();
        if (GameWindows.Open<NPCEdit>() is not { } window) return;
        bool returns = !window.changes.IsChanged && window.TakeUpDraft();
        window.Meet(answer);
        if (returns && window.changes.IsChanged) Toaster.Toast("You have not saved your last changes here. They are still there.");
        window.SelectPadOnOpen();
    }

    protected override void OnCreated()
    {
        WirePadFields();
        WireMonsterFields();
        ListRequirementTypes();
        Area.OnChangeAreaStart.Add(Leave);         // also while it is hidden
        MapCell.OnChangeCellStart.Add(GoOn);
        ResponseMapEdit.Refused.Add(TakeBack);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        isAway = false;
        this.OnCancel(closeClick);
        Hear(GameInput.Steering, static input => input.LeadThroughOneWindow());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        EditPositionButton.Mark(0);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Area.OnChangeAreaStart.Remove(Leave);
        MapCell.OnChangeCellStart.Remove(GoOn);
        ResponseMapEdit.Refused.Remove(TakeBack);
    }

    /// <summary>Goes on in another cell, or in the same map after it has loaded again.</summary>
    void GoOn()
    {
        if (MayBeRefused) Finish();                // all answers come before the new map
        if (!IsRunning) return;
        if (changes.IsChanged && !awaitsReload) LookForOthers();
        awaitsReload = false;
    }

    /// <summary>The same map may load again, but these pads are not those of another one.</summary>
    void Leave()
    {
        if (changes.IsChanged && !isAway)
            Toaster.Toast("You have left the map. The changes to its pads are not saved, and wait there for you.");
        Finish();
    }

    void ListPads()
    {
        entries = [];
        var cells = pads.GroupBy(static pad => pad.OriginalFrame, StringComparer.OrdinalIgnoreCase);
        foreach (var cell in cells.OrderBy(static cell => cell.Key, StringComparer.OrdinalIgnoreCase))
        {
            entries.Add(new PadListCellItem(cell.Key, entries.Count == 0));
            foreach (var pad in cell) entries.AddRange([pad, .. pad.Monsters]);
        }
    }

    void SelectPadOnOpen()
    {
        int id = PadToSelectOnOpen;
        PadToSelectOnOpen = -1;
        if (id < 1) return;
        if (pads.Find(pad => pad.Pad.ID == id) is not { } wanted)
        {
            Toaster.Toast($"Pad {id} isn't in this map's pad list.");
            return;
        }
        Select(wanted);
        ScrollRowIntoView(wanted);
    }

    /// <summary>Shows the monsters of the pad too, if there is room.</summary>
    void ScrollRowIntoView(PadListItem row)
    {
        padList.ScrollTo(padList.Selected + row.Monsters.Count);
        padList.ScrollTo(padList.Selected);
    }

    /// <summary>A second press on what is chosen leads back: from a monster to its pad, from a pad to nothing.</summary>
    internal void Choose(PadListEntry entry)
    {
        if (entry is PadListItem it) Select(it == pad && monster == null ? null : it);
        else if (entry is PadListMonsterItem one) Select(pads.Find(pad => pad.Monsters.Contains(one)), one == monster ? null : one);
    }

    void Select(PadListItem? pad, PadListMonsterItem? monster = null)
    {
        (this.pad, this.monster) = (pad, monster);
        hint.IsActive = pad == null;
        EditPositionButton.Mark(pad?.Pad.ID ?? 0);
        SetupPad();
        ShowMonsterEditPanel();
        ListPadRequirements();
        RefreshPadChanges();
    }

    /// <summary>Shows which pads and monsters have changed, and whether there is something to save.</summary>
    void RefreshPadChanges()
    {
        pad?.RefreshChanges();
        changes.Change(Written());
        WindowTitle.Text = monster != null ? "Editing " + monster.Label.Trim(' ', '-')
            : pad == null ? "Select Monster" : pad.IsNew ? "New pad" : $"Edit Pad: {pad.Pad.ID}";
        padList.Show(entries, static (row, entry) => row.Get<PadListRow>()!.Show(entry));
        padList.Selected = entries.IndexOf((PadListEntry?)monster ?? pad!);
        resetPositionDirectionFrame.IsActive = CanReset(PadChange.X | PadChange.Y | PadChange.Frame | PadChange.Direction);
        resetFrameButton.Object.IsActive = CanReset(PadChange.Frame);
        resetDirButton.Object.IsActive = CanReset(PadChange.Direction);
        resetBehaviorButton.Object.IsActive = monster != null && monster.Data.Behavior != monster.OriginalBehavior;
        UpdateSaveButtonState();
    }

    bool CanReset(PadChange changes) => pad is { IsNew: false } && pad.IsChanged(changes);

    void UpdateSaveButtonState()
    {
        SaveBtn.Object.IsActive = SaveMonsterBtn.Object.IsActive = HasUnsavedPadChanges();
        bool others = pads.Exists(one => one != pad && one.HasChanges);
        SaveBtn.Text = others ? "Save all" : pad is { IsNew: false } ? $"Save Pad: {pad.Pad.ID}" : "Save Pad";
        SaveMonsterBtn.Text = others || monster is { HasChanges: false } ? "Save all" : $"Save Monster: {monster?.Data.ID}";
    }

    bool HasUnsavedPadChanges(PadListItem? except = null) => pads.Exists(one => one != except && one.HasChanges);

    /// <summary>Sends a change, and goes on once the server has taken it.</summary>
    void Send(Request<ResponseMapEdit> request, Action next) => PendingRequests.Send(request, answer =>
    {
        if (answer == null) Toaster.Toast(PendingRequests.TryAgain);
        else if (answer.success && this.IsAlive()) next();
    });

    /// <summary>Ends the editor. What is not saved waits in a draft.</summary>
    void Finish()
    {
        (pads, pad, changes, awaitsReload) = ([], null, new(""), false);
        GameWindows.Close(Object);
    }

    public override void closeClick()
    {
        if (!HasUnsavedPadChanges()) base.closeClick();
        else UIConfirmation.Ask(Question, "There are unsaved changes. Do you want to discard them?", "Discard", Discard, "Cancel");
    }

    /// <summary>Asks before something that makes the map load again.</summary>
    static void AskToChange(string title, string question, bool losesOthers, string warning, Action yes) =>
        UIConfirmation.Ask(title, losesOthers ? $"{question}\n\n{warning}" : question,
            losesOthers ? "Proceed" : "Yes", yes, losesOthers ? "Cancel" : "No");

    public static void OpenMonsterPage(int monsterID)
    {
        if (monsterID < 1) Toaster.Toast("This row has no monster id to look up.");
        else if (!Http.IsAddress(WebEditButton.BaseURL, out _)) Toaster.Toast("No admin site address for this session.");
        else WebPages.Visit($"{WebEditButton.BaseURL}Everglow/MonsterEdit?monID={monsterID}");
    }
}
