using Everglow.Editing;
using Everglow.Engine.Ui;
using Everglow.Staff;
using Everglow.World;

namespace Everglow.Tools;

// The chosen monster of a pad.
public sealed partial class NPCEdit
{
    readonly record struct BehaviorOption(int ID, string Label);

    static readonly BehaviorOption[] behaviorOptions =
    [
        new(NPCEditData.BehaviorInherit, "Inherit from monster family"), new(0, "Neutral"), new(1, "Hostile"), new(2, "Friendly"),
        new(5, "NonInteractive"),
    ];

    [Required] public SceneObject MonsterEditPanel = null!;
    [Required] public PropertyRow monIDInput = null!, monNameInput = null!, monLevelInput = null!, monSizeInput = null!,
        monApopIDInput = null!;
    [Required] public PropertyRow monSpawnInput = null!, monSpawnChanceInput = null!;
    [Required] public ComboBox behaviorDropdown = null!;
    [Required] public Toggle monAggroToggle = null!, monStaffOnlyToggle = null!;
    [Required] public Button resetBehaviorButton = null!, SaveMonsterBtn = null!;

    /// <summary>A behaviour that only the server knows; it comes last in the list.</summary>
    int unlistedBehavior = NPCEditData.BehaviorInherit;

    static string NewMonsterStaffNotice =>
        $"New monsters start as Staff Only: they spawn only on {string.Join(" and ", Game.StaffServerNames)} until you untick it.";

    void WireMonsterFields()
    {
        monNameInput.Edited.Add(() => OnMonsterFieldChanged(it => it.Name = monNameInput.Text));
        monLevelInput.Edited.Add(() => OnMonsterFieldChanged(it => it.Level = monLevelInput.Whole));
        monApopIDInput.Edited.Add(() => OnMonsterFieldChanged(it => it.apopID = monApopIDInput.Whole));
        monSpawnInput.Edited.Add(() => OnMonsterFieldChanged(it => it.SpawnCount = monSpawnInput.Whole));
        monSpawnChanceInput.Edited.Add(() =>
        {
            int chance = Math.Clamp(monSpawnChanceInput.Whole, 0, 100);
            OnMonsterFieldChanged(it => it.SpawnChance = chance);
            monSpawnChanceInput.Show($"{chance}");
        });
        monSizeInput.Edited.Add(() => OnMonsterFieldChanged(it =>
        {
            FieldValue.Read(monSizeInput[0], ref it.scaleMin);
            FieldValue.Read(monSizeInput[1], ref it.scaleMax);
        }));
        monAggroToggle.Changed.Add(on => OnMonsterFieldChanged(it => it.Agro = on ? 1 : 0));
        monStaffOnlyToggle.Changed.Add(on => OnMonsterFieldChanged(it => it.Staff = on));
        behaviorDropdown.Changed.Add(_ => OnMonsterFieldChanged(it => it.Behavior = SelectedBehavior));
        resetBehaviorButton.Clicked.Add(ResetBehavior);
    }

    internal static string LabelOf(int behavior) =>
        Array.Find(behaviorOptions, it => it.ID == behavior).Label ?? $"Behavior {behavior}";

    int SelectedBehavior =>
        behaviorDropdown.Value < behaviorOptions.Length ? behaviorOptions[behaviorDropdown.Value].ID : unlistedBehavior;

    void ResetBehavior()
    {
        if (monster is not { OriginalBehavior: var original }) return;
        SetBehaviorDropdown(original);
        OnMonsterFieldChanged(it => it.Behavior = original);
    }

    void OnMonsterFieldChanged(Action<NPCEditData> take)
    {
        if (monster == null) return;
        pad!.Remember();
        take(monster.Data);
        RefreshPadChanges();
    }

    void ShowMonsterEditPanel()
    {
        MonsterEditPanel.IsActive = monster != null;
        if (monster is not { Data: var it }) return;
        monNameInput.Show(it.Name ?? "");
        monLevelInput.Show($"{it.Level}");
        monSizeInput.Show(FieldValue.Write(it.scaleMin), FieldValue.Write(it.scaleMax));
        monApopIDInput.Show($"{it.apopID}");
        monSpawnInput.Show($"{it.SpawnCount}");
        monSpawnChanceInput.Show($"{it.SpawnChance}");
        monAggroToggle.SetSilently(it.Agro != 0);
        monStaffOnlyToggle.SetSilently(it.Staff);
        SetBehaviorDropdown(it.Behavior);
    }

    void SetBehaviorDropdown(int behavior)
    {
        int known = Array.FindIndex(behaviorOptions, it => it.ID == behavior);
        if (known < 0) unlistedBehavior = behavior;
        var labels = behaviorOptions.Select(static it => it.Label);
        behaviorDropdown.SetOptions(known < 0 ? labels.Append(LabelOf(behavior)) : labels);
        behaviorDropdown.SetSilently(known < 0 ? behaviorOptions.Length : known);
    }

    [Bindable] public void BackToPad() => Select(pad);

    /// <summary>After Enter, the field has to let go of the keys before the question takes them.</summary>
    [Bindable] public void AddTypedMonster() => Host.Current.Post(AddNewMonster);

    [Bindable]
    public void AddNewMonster()
    {
        if (pad is not { IsNew: false, Pad.ID: var id } || !Game.isInt(monIDInput.Text)) return;
        string question = $"Add monster {monIDInput.Text} to pad {id}?\n\n{NewMonsterStaffNotice}";
        var request = new RequestAddMonToPad(monIDInput.Text, id);
        AskToChange("Add Monster", question, HasUnsavedPadChanges(), MonsterReloadWarning, () => Send(request, Discard));
    }

    internal void DeleteMonster(PadListMonsterItem it)
    {
        string question = $"Delete monster {Util.NeutralizeTags(it.Data.Name)} ({it.Data.ID})?";
        AskToChange("Delete Monster", question, HasUnsavedPadChanges(), MonsterReloadWarning, () => ConfirmDelete(it));
    }

    void ConfirmDelete(PadListMonsterItem it) =>
        Send(new RequestMonDelete($"{it.Data.ID}", $"{it.PadID}"), () => Remove(it));

    void Remove(PadListMonsterItem it)
    {
        if (pads.Find(one => one.Monsters.Remove(it)) is not { } its) return;
        awaitsReload = true;
        its.Pad.NPCData?.Remove(it.Data);
        its.RefreshChanges();
        ListPads();
        Select(monster == it ? its : pad, monster == it ? null : monster);
    }
}
