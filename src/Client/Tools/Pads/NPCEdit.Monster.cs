using Everglow.Editing;
using Everglow.Engine.Ui;
using Everglow.Staff;
using Everglow.World;

namespace Everglow.Tools;

// The chosen monster of a pad.
public sealed partial class NPCEdit
{
    static readonly (int ID, string Label)[] behaviorOptions =
    [
        (NPCEditData.BehaviorInherit, "Inherit from monster family"), (0, "Neutral"), (1, "Hostile"), (2, "Friendly"),
        (5, "NonInteractive"),
    ];

    [Required] public SceneObject MonsterEditPanel = null!;
    [Required] public PropertyRow monID = null!, monNameInput = null!, monLevelInput = null!, monSizeInput = null!, monApopIDInput = null!;
    [Required] public PropertyRow monSpawnInput = null!, monSpawnChanceInput = null!;
    [Required] public ComboBox behaviorDropdown = null!;
    [Required] public Toggle monAggroToggle = null!, monStaffOnlyToggle = null!;
    [Required] public Button resetBehaviorButton = null!, SaveMonsterBtn = null!;

    /// <summary>A behaviour that only the server knows; it comes last in the list.</summary>
    int unlistedBehavior = NPCEditData.BehaviorInherit;

    static string NewMonsterStaffNotice =>
        $"New monsters start as Staff Only: they spawn only on {string.Join(" and ", Game.StaffServerNames)} until you untick it.";

    void PrepareMonster()
    {
        monNameInput.Edited.Add(() => Edit(it => it.Name = monNameInput.Text));
        monLevelInput.Edited.Add(() => Edit(it => it.Level = monLevelInput.Whole));
        monApopIDInput.Edited.Add(() => Edit(it => it.apopID = monApopIDInput.Whole));
        monSpawnInput.Edited.Add(() => Edit(it => it.SpawnCount = monSpawnInput.Whole));
        monSpawnChanceInput.Edited.Add(() =>
        {
            int chance = Math.Clamp(monSpawnChanceInput.Whole, 0, 100);
            Edit(it => it.SpawnChance = chance);
            monSpawnChanceInput.Show($"{chance}");
        });
        monSizeInput.Edited.Add(() => Edit(it =>
        {
            FieldValue.Read(monSizeInput[0], ref it.scaleMin);
            FieldValue.Read(monSizeInput[1], ref it.scaleMax);
        }));
        monAggroToggle.Changed.Add(on => Edit(it => it.Agro = on ? 1 : 0));
        monStaffOnlyToggle.Changed.Add(on => Edit(it => it.Staff = on));
        behaviorDropdown.Changed.Add(value =>
            Edit(it => it.Behavior = value < behaviorOptions.Length ? behaviorOptions[value].ID : unlistedBehavior));
        resetBehaviorButton.Clicked.Add(() =>
        {
            if (monster != null) SetBehaviorDropdown(monster.OriginalBehavior);
            Edit(it => it.Behavior = monster!.OriginalBehavior);
        });
    }

    void Edit(Action<NPCEditData> take)
    {
        if (monster == null) return;
        take(monster.Data);
        ShowChanges();
    }

    void ShowMonster()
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
        behaviorDropdown.SetOptions(known < 0 ? labels.Append($"Behavior {behavior}") : labels);
        behaviorDropdown.SetSilently(known < 0 ? behaviorOptions.Length : known);
    }

    [Bindable] public void BackToPad() => Select(pad);

    /// <summary>After Enter, the field has to let go of the keys before the question takes them.</summary>
    [Bindable] public void AddTypedMonster() => Host.Current.Post(AddNewMonster);

    [Bindable]
    public void AddNewMonster()
    {
        if (pad is not { IsNew: false, Pad.ID: var id } || !Game.isInt(monID.Text)) return;
        string question = $"Add monster {monID.Text} to pad {id}?\n\n{NewMonsterStaffNotice}";
        var request = new RequestAddMonToPad(monID.Text, id);
        AskToChange("Add Monster", question, HasUnsavedPadChanges(), MonsterReloadWarning, () => Send(request, Finish));
    }

    internal void DeleteMonster(PadListMonsterItem it)
    {
        string question = $"Delete monster {Util.NeutralizeTags(it.Data.Name)} ({it.Data.ID})?";
        var request = new RequestMonDelete($"{it.Data.ID}", $"{it.PadID}");
        AskToChange("Delete Monster", question, HasUnsavedPadChanges(), MonsterReloadWarning, () => Send(request, () => Remove(it)));
    }

    void Remove(PadListMonsterItem it)
    {
        if (pads.Find(one => one.Monsters.Remove(it)) is not { } its) return;
        its.Pad.NPCData?.Remove(it.Data);
        its.Refresh();
        ListPads();
        Select(monster == it ? its : pad, monster == it ? null : monster);
    }
}
