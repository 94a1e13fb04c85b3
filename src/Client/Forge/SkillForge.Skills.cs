using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Skills;
using Everglow.Ui;

namespace Everglow.Forge;

// The page with the skills of a class, or of all of them, and what leads to further ones.
public sealed partial class SkillForge
{
    public enum EditContext { Class, Library }

    /// <summary>A skill in a list, with its slot if the list is that of a class.</summary>
    readonly record struct Entry(int Skill, int Slot = -1)
    {
        /// <summary>The two last entries, which offer to add a skill.</summary>
        public static readonly Entry Add = new(0), Passive = new(-1);
    }

    [Required] public TextLabel listTitle = null!, listNote = null!, addTitle = null!;
    [Required] public RowList WS_Sidebar = null!;
    [Required] public TextInput librarySearch = null!;
    /// <summary>The form of a skill, or in its place the ways to add one, and the skills to copy or share.</summary>
    [Required] public SceneObject WS_Content = null!, WS_AddContent = null!, WS_AddContent_Preface = null!;
    [Required] public RowList WS_AddContent_List = null!;

    EditContext editContext;
    List<Entry> entries = [];
    List<Skill> offered = [];
    Action<Skill>? pick;

    /// <summary>Its id; 0 for one that has never been saved, or when none is selected.</summary>
    public int SelectedSkill { get; private set; }
    int SelectedSlot;

    void PrepareSkills()
    {
        librarySearch.Changed.Add(_ => ListSkills());
        WS_Sidebar.Pressed.Add(index => Choose(entries[index]));
        WS_AddContent_List.Pressed.Add(index => pick?.Invoke(offered[index]));
        PrepareForm();
    }

    /// <summary>Shows the skills of the chosen class, or all.</summary>
    /// <param name="skill">The one to select; -1 for the first, 0 for the ways to add one.</param>
    void SetupSkills(int skill)
    {
        ShowPage(WS);
        ShowLibrarySearch(editContext == EditContext.Library);
        if (skill == Entry.Add.Skill) AddSkill();
        else SelectSkill(skill);
    }

    void ShowLibrarySearch(bool show)
    {
        librarySearch.Object.IsActive = show;
        var scroll = (UiRect)WS_Sidebar.Transform;
        scroll.OffsetMax = scroll.OffsetMax with { Y = show ? -60 : -12 };
    }

    List<Entry> AllEntries() => editContext == EditContext.Library
        ? [.. CharacterClass.AllSkills!.Keys.Order().Select(static id => new Entry(id))]
        : [.. SkillsOf(SelectedClass).OrderBy(static entry => entry.Slot.ToString(), StringComparer.Ordinal)];

    void ListSkills()
    {
        bool isLibrary = editContext == EditContext.Library;
        entries = AllEntries();
        listTitle.Text = isLibrary ? "Skill Library" : SelectedClass;
        listNote.Text = isLibrary ? $"{entries.Count} skills" : $"Class ID #{NumberOf(SelectedClass)}";
        string wanted = isLibrary ? librarySearch.Text.Trim() : "";
        entries.RemoveAll(entry => !$"{CharacterClass.AllSkills![entry.Skill].Name} Skill ID #{entry.Skill}"
            .Contains(wanted, StringComparison.OrdinalIgnoreCase));
        entries.AddRange([Entry.Add, Entry.Passive]);
        WS_Sidebar.Show(entries, ShowEntry);
        MarkSelected();
    }

    static void ShowEntry(SceneObject row, Entry entry)
    {
        var it = row.Get<ForgeRow>()!;
        if (entry == Entry.Add) it.ShowOffer("Add a skill", SkillForgeTheme.Instance.pieceLabel);
        else if (entry == Entry.Passive) it.ShowOffer("Add a passive skill", SkillForgeTheme.Instance.textSecondary);
        else it.Show(CharacterClass.AllSkills![entry.Skill]);
    }

    void MarkSelected()
    {
        bool isAnyNew = isAdding || WS_AddContent.IsActive;
        WS_Sidebar.Selected = entries.IndexOf(isAnyNew ? Entry.Add : new(SelectedSkill, SelectedSlot));
    }

    /// <summary>Shows what the server has changed, also for a colleague.</summary>
    void OnSuccess(int changed)
    {
        SelectClass(SelectedClass);
        Follow();
        if (changed != SelectedSkill || WC.IsActive || work is not { IsChanged: false, MadeFrom: var seen }) return;
        if (seen?.Text == VersionOf(changed).Text) return;
        if (graph.History.IsBusy)                  // who is typing or dragging goes on with that
        {
            Run(Later());
            return;
        }
        bool isInGraph = WN.IsActive;
        Select(new(changed, SelectedSlot));
        if (isInGraph) SetupNodes();

        IEnumerator<Wait> Later()
        {
            yield return Wait.Until(() => !graph.History.IsBusy);
            OnSuccess(changed);
        }
    }

    /// <summary>Shows which skills there are now, and where.</summary>
    void Follow()
    {
        if (WC.IsActive) return;                   // the next skill is selected from there
        FollowSkill();
        FollowSlot();
        ListSkills();
        if (work != null) ShowState();
    }

    /// <summary>Goes on with the selected skill after a colleague has moved it to another slot, or taken it out of the class.</summary>
    void FollowSkill()
    {
        if (SelectedSkill <= 0) return;
        var all = AllEntries();
        if (all.Contains(new(SelectedSkill, SelectedSlot))) return;
        if (all.Find(entry => entry.Skill == SelectedSkill) is { Skill: > 0 } moved) SelectedSlot = moved.Slot;
        else if (WN.IsActive || HasUnsavedChanges()) GoOnInLibrary();
        else SelectSkill(-1);
    }

    /// <summary>Leaves the class, but not the work on the skill: the library has it still.</summary>
    void GoOnInLibrary()
    {
        string name = Util.PlainName(work!.Stored.Form.Name);
        Toaster.Toast($"\"{name}\" has left {Util.PlainName(SelectedClass)}. You go on in the skill library.");
        (editContext, SelectedSlot) = (EditContext.Library, -1);
        work.Extend(static it => it with { Form = it.Form with { Class = "", Slot = "" } });
        ShowLibrarySearch(true);
        ShowGraphTitle();
    }

    /// <summary>Takes over the server's slot, unless staff have chosen another one.</summary>
    void FollowSlot()
    {
        if (editContext != EditContext.Class || work is not { IsAwaited: false } its) return;
        string before = its.Stored.Form.Slot!, now = ServersSlot;
        if (before == now) return;
        its.Extend(it => it.Form.Slot == before ? it with { Form = it.Form with { Slot = now } } : it);
        if (its.Now.Form.Slot == now) Write(its.Now.Form);
        else if (!isAdding) its.MadeFrom = null;   // both have moved it, so staff are asked
    }

    void Choose(Entry entry)
    {
        MarkSelected();                            // the question may be declined
        if (entry == Entry.Passive) AddPassive();
        else if (entry == Entry.Add) Leave(AddSkill);
        else if (entry != new Entry(SelectedSkill, SelectedSlot)) Leave(() => Select(entry));
    }

    /// <summary>Selects a skill of the list, or the first if that one is not there.</summary>
    void SelectSkill(int skill)
    {
        var all = AllEntries();
        Select(all.Find(entry => entry.Skill == skill) is { Skill: > 0 } found ? found : all.FirstOrDefault());
    }

    void Select(Entry entry)
    {
        (SelectedSkill, SelectedSlot, isAdding) = (entry.Skill, entry.Slot, false);
        work = null;
        graph.Clear();
        (WS_Content.IsActive, WS_AddContent.IsActive) = (entry.Skill > 0, false);
        if (entry.Skill > 0) FillSkillForm(CharacterClass.AllSkills![entry.Skill]);
        ListSkills();
        WS_Sidebar.ScrollTo(WS_Sidebar.Selected);
    }

    /// <summary>Shows the ways to add a skill. In the library there is only one.</summary>
    void AddSkill()
    {
        Select(default);
        if (editContext == EditContext.Library)
        {
            AddNewSkill();
            return;
        }
        (WS_AddContent.IsActive, WS_AddContent_Preface.IsActive, WS_AddContent_List.Object.IsActive) = (true, true, false);
        addTitle.Text = "Add a skill";
        MarkSelected();
    }

    static void AddPassive() => DisplayMessage("Passives are yet to be implemented.");

    [Bindable]
    public void AddExistingSkill() => PopulateSkillPicker("Clone a skill", skill => Ask($"""
        Clone "{Util.PlainName(skill.Name)}" into {SelectedClass}?
        """, skill, new RequestSkillForgeClone(NumberOf(SelectedClass), skill.ID)));

    [Bindable]
    public void LinkExistingSkill() => PopulateSkillPicker("Share a skill", skill => Ask($"""
        Add shared "{Util.PlainName(skill.Name)}" to {SelectedClass} without cloning?
        Later edits affect every class using it.
        """, skill, new RequestSkillForgeLink(NumberOf(SelectedClass), skill.ID)));

    void PopulateSkillPicker(string title, Action<Skill> onPick)
    {
        addTitle.Text = title;
        pick = onPick;
        offered = [.. CharacterClass.AllSkills!.OrderBy(static it => it.Key).Select(static it => it.Value)];
        (WS_AddContent_Preface.IsActive, WS_AddContent_List.Object.IsActive) = (false, true);
        WS_AddContent_List.Show(offered, static (row, skill) => row.Get<ForgeRow>()!.Show(skill));
        WS_AddContent_List.Selected = -1;
    }

    void Ask(string question, Skill picked, Request<ForgeAnswer> request) => DisplayConfirmation(question, () =>
    {
        string owner = SelectedClass;
        var before = SkillsOf(owner);
        PendingRequests.Send(request, answer =>
        {
            if (answer == null) LookFor(Added, Show);
            else if (IsDone(answer)) Show(answer.Skill);
        });

        int Added() => SkillsOf(owner)
            .Find(entry => !before.Contains(entry) && CharacterClass.AllSkills![entry.Skill].Name == picked.Name).Skill;

        void Show(int skill)
        {
            if (request is RequestSkillForgeClone) ForgetDraft(skill);
            if (SelectedSkill == 0 && !isAdding && WS.IsActive) SelectSkill(skill);
        }
    });
}
