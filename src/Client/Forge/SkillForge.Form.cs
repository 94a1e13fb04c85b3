using Everglow.Editing;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Skills;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

// The form of a skill, and how it is saved.
public sealed partial class SkillForge
{
    /// <summary>What is not saved: nothing, a new skill, or changes of one.</summary>
    enum Mode { Idle, Adding, Editing }

    /// <summary>What the form says. The slot, counted from 1, belongs to a class.</summary>
    sealed record SkillForm(string Name, string Icon, string Description, Skill.ActionType Action, string Class, string Slot);

    const string StaleClientMessage = "This client build is older than the server's node layouts. Update the client before saving.";

    /// <summary>How many pictures are named to somebody who mistypes one, and the slot with the last key.</summary>
    const int MostIcons = 5, LastSlot = 6;

    /// <summary>What the kinds of skills mean, in their order.</summary>
    static readonly string[] actions =
    [
        "one press, one blow", "goes on by itself; for slot 1", "one press; a friend may be the target", "lasts while the key is held",
        "lasts while the key is held", "also during other skills", "needs a target, and goes on while the key is held",
    ];

    static readonly Drafts drafts = new("skill");

    [Required] public TextLabel skillTitle = null!, skillID = null!, iconLabel = null!, actionLabel = null!, slotLabel = null!;
    [Required] public SkillIcon icon = null!;
    [Required] public SceneObject iconFault = null!, openGraph = null!, firstSave = null!;
    [Required] public SceneObject removeSkill = null!, freshAnswers = null!;
    [Required] public TextInput nameField = null!, iconField = null!, descriptionField = null!, slotField = null!;
    [Required] public ComboBox action = null!;
    [Required] public Button saveSkill = null!;

    /// <summary>The form as the server has it.</summary>
    SkillForm? stored;
    /// <summary>Whether the form is that of a new skill.</summary>
    bool isAdding;
    bool isFilling;
    /// <summary>What the server has been asked to save, until it answers.</summary>
    (SkillForm Form, string Graph)? sending;

    SkillForm Form => new(nameField.Text, iconField.Text, descriptionField.Text, (Skill.ActionType)action.Value,
        editContext == EditContext.Class ? SelectedClass : "", editContext == EditContext.Class ? slotField.Text : "");

    /// <summary>The number of its draft. New skills have no id yet, but each class has one draft, and so has the library.</summary>
    int DraftNumber => SelectedSkill > 0 ? SelectedSkill : editContext == EditContext.Class ? -NumberOf(SelectedClass) : 0;

    Mode mode => isAdding ? Mode.Adding : SelectedSkill > 0 && (Form != stored || GraphIsChanged) ? Mode.Editing : Mode.Idle;
    public bool HasUnsavedChanges() => mode != Mode.Idle;
    bool IsAllSent => sending == (Form, graph.History.Now);

    void PrepareForm()
    {
        action.SetOptions(Enum.GetNames<Skill.ActionType>());
        foreach (var field in (ReadOnlySpan<TextInput>)[nameField, iconField, descriptionField, slotField])
            field.Changed.Add(_ => OnValueChanged());
        action.Changed.Add(_ => OnValueChanged());
    }

    void FillSkillForm(Skill skill) => Fill(FormOf(skill, "", $"{SelectedSlot + 1}"));

    static SkillForm FormOf(Skill skill, string className, string slot) =>
        new(skill.Name ?? "", skill.Icon ?? "", skill.Description ?? "", skill.Action, className, slot);

    [Bindable]
    public void AddNewSkill()
    {
        (isAdding, WS_Content.IsActive, WS_AddContent.IsActive) = (true, true, false);
        int free = 0;
        while (SfClassSlots.Slots(SelectedClass)?.ContainsKey($"{free}") == true) free++;
        Fill(new("", "", "", Skill.ActionType.Regular, "", $"{free + 1}"));
        MarkSelected();
    }

    /// <summary>Shows a skill as the server has it, or as it was left.</summary>
    void Fill(SkillForm form)
    {
        Write(form);
        stored = Form;
        if (ReadDraft(drafts.Find(DraftNumber)) is { } left)
        {
            Write(left.Class == stored.Class ? left : left with { Slot = stored.Slot });
            KeepDraft();
        }
        if (graphDrafts.Find(SelectedSkill) != null) OpenGraph();
        freshAnswers.IsActive = true;
        ShowState();
    }

    static SkillForm? ReadDraft(string? draft)
    {
        try { return draft == null ? null : JsonConvert.DeserializeObject<SkillForm>(draft); }
        catch (JsonException error)
        {
            Log.Error($"a form that was not saved cannot be read: {error.Message}");
            return null;
        }
    }

    void Write(SkillForm form)
    {
        isFilling = true;
        nameField.Text = form.Name;
        iconField.Text = form.Icon;
        descriptionField.Text = form.Description;
        slotField.Text = form.Slot;
        action.Value = (int)form.Action;
        isFilling = false;
    }

    void OnValueChanged()
    {
        if (isFilling) return;
        KeepDraft();
        ShowState();
    }

    void KeepDraft()
    {
        var form = Form;
        if (form == stored) drafts.Drop(DraftNumber);
        else drafts.Keep(DraftNumber, JsonConvert.SerializeObject(form));
    }

    /// <summary>Shows the picture that is typed, what can be done now, and whether there is something to save.</summary>
    void ShowState()
    {
        bool isOfClass = editContext == EditContext.Class, isUnsaved = HasUnsavedChanges();
        iconFault.IsActive = !icon.Show(iconField.Text);
        skillTitle.Text = isAdding ? "New Skill" : stored?.Name ?? "";
        skillID.Text = isAdding ? "New Skill ID" : $"Skill ID #{SelectedSkill}{(isUnsaved ? ", not saved yet" : "")}";
        (slotField.Object.IsActive, slotLabel.Object.IsActive, removeSkill.IsActive) = (isOfClass, isOfClass, isOfClass && !isAdding);
        iconLabel.Text = iconFault.IsActive ? $"Icons, from back to front{Warning(IconsLike(iconField.Text))}" : "Icons, from back to front";
        actionLabel.Text = $"Action <color=#9197A1>  {actions[action.Value]}</color>";
        slotLabel.Text = $"Slot{SlotWarning()}";
        (openGraph.IsActive, firstSave.IsActive) = (!isAdding, isAdding);
        saveSkill.IsDimmed = saveGraph.IsDimmed = !isUnsaved;
        (undo.IsDimmed, redo.IsDimmed) = (!graph.History.CanUndo, !graph.History.CanRedo);
    }

    static string Warning(string text) => $" <color=#E0B04A>  {text}</color>";

    /// <summary>Names pictures that may be meant by the last name that was typed.</summary>
    static string IconsLike(string typed)
    {
        string last = Util.PlainName(typed[(typed.LastIndexOf(',') + 1)..].Trim());
        var like = Library.NamesOf<Sprite>().Where(name => name.StartsWith(Skill.Icons, StringComparison.OrdinalIgnoreCase))
            .Select(static name => name[Skill.Icons.Length..]).Where(name => name.Contains(last, StringComparison.OrdinalIgnoreCase))
            .Order(StringComparer.OrdinalIgnoreCase).Take(MostIcons).ToList();
        return like.Count > 0 ? $"There is {string.Join(", ", like)}" : $"There is no {last}. One or two letters show names";
    }

    string SlotWarning()
    {
        int slot = 0;
        if (SkillInSlot() is { } other) return Warning($"{Util.PlainName(other.Name)} is there now, and will leave the class");
        if (!FieldValue.Read(slotField.Text, ref slot) || slot < LastSlot) return "";
        return Warning(slot == LastSlot ? "Takes the place of food and potions" : $"Only 1 to {LastSlot} have a key");
    }

    /// <summary>Another skill that the class has in the chosen slot.</summary>
    Skill? SkillInSlot()
    {
        int slot = 0;
        return FieldValue.Read(slotField.Text, ref slot)
            && SfClassSlots.Slots(SelectedClass)?[$"{slot - 1}"] is { Type: JTokenType.Integer } id
            && (int)id != SelectedSkill ? CharacterClass.AllSkills?.GetValueOrDefault((int)id) : null;
    }

    void Discard()
    {
        drafts.Drop(DraftNumber);
        ClearGraph();
        graphDrafts.Drop(SelectedSkill);
        if (WN.IsActive) ShowPage(WS);
        if (isAdding) SelectSkill(-1);
        else Write(stored!);
        ShowState();
    }

    [Bindable] public void SaveSkill() => Save(static () => { });

    void Save(Action confirmed)
    {
        if (!HasUnsavedChanges()) DisplayMessage("No changes were made.");
        else if (GraphIsChanged && graph.HasUnknownComponents) DisplayMessage(StaleClientMessage);
        else AskAboutLoose(() =>
        {
            confirmed();
            PerformSave();
        });
    }

    void PerformSave()
    {
        var form = Form;
        int slot = 0, number = NumberOf(SelectedClass);
        bool isOfClass = editContext == EditContext.Class;
        if (isOfClass && (!FieldValue.Read(form.Slot, ref slot) || slot < 1))
        {
            DisplayMessage("Slot must be a number.");
            return;
        }
        var (data, layout) = WriteGraph();
        var sent = (Skill: SelectedSkill, Draft: DraftNumber, Form: form, Graph: GraphIsChanged ? graph.History.Now : null);
        Request<ForgeAnswer> request = (mode, editContext) switch
        {
            (Mode.Adding, EditContext.Class) => new RequestSkillForgeNew(number, form.Action, form.Name, form.Description,
                form.Icon, slot - 1, "[]", "[]"),
            (Mode.Adding, _) => new RequestSkillForgeNewLib(form.Action, form.Name, form.Description, form.Icon, "[]", "[]"),
            (_, EditContext.Class) => new RequestSkillForgeSave(number, SelectedSlot, slot - 1, SelectedSkill, form.Action, form.Name,
                form.Description, form.Icon, data, layout),
            _ => new RequestSkillForgeEdit(SelectedSkill, form.Action, form.Name, form.Description, form.Icon, data, layout),
        };
        sending = (form, graph.History.Now);
        var known = CharacterClass.AllSkills!.Keys.ToHashSet();
        PendingRequests.Send(request, answer =>
        {
            sending = null;
            if (answer == null) LookFor(Saved, Keep);
            if (answer == null || !IsDone(answer)) return;
            if (PendingRequests.IsLate(answer) && !Holds(answer.Skill, form, data, layout))
            {
                PendingRequests.Answer(answer);        // It belongs to an earlier attempt that had been given up.
                return;
            }
            Keep(answer.Skill);
        });

        int Saved()
        {
            int id = sent.Skill > 0 ? sent.Skill
                : CharacterClass.AllSkills!.Keys.FirstOrDefault(it => !known.Contains(it) && Holds(it, form, data, layout));
            bool isInPlace = !isOfClass || (int?)SfClassSlots.Slots(form.Class)?[$"{slot - 1}"] == id;
            return isInPlace && Holds(id, form, data, layout) ? id : 0;
        }

        void Keep(int skill)
        {
            if (drafts.Find(sent.Draft) == JsonConvert.SerializeObject(sent.Form)) drafts.Drop(sent.Draft);
            if (sent.Graph != null && graphDrafts.Find(sent.Skill) == sent.Graph) graphDrafts.Drop(sent.Skill);
            if (DraftNumber != sent.Draft || SelectedSkill == 0 && !isAdding) return;        // staff have gone on to another one

            // What was edited since then stays, and can be saved.
            (stored, SelectedSkill, SelectedSlot, isAdding) = (sent.Form, skill, isOfClass ? slot - 1 : -1, false);
            storedGraph = sent.Graph ?? storedGraph;
            KeepDraft();
            ListSkills();
            ShowState();
        }
    }

    /// <summary>Whether the server has a skill just so.</summary>
    static bool Holds(int id, SkillForm form, string data, string layout) =>
        CharacterClass.AllSkills!.GetValueOrDefault(id) is { } skill && FormOf(skill, form.Class, form.Slot) == form &&
        (Text(skill.Data), Text(skill.ForgeData)) == (data, layout);

    /// <summary>Whether the server has done what it was asked for. Why it has refused, it has told.</summary>
    static bool IsDone(ForgeAnswer answer)
    {
        if (answer.Skill < 0) DisplayMessage("The server has not saved this skill.");
        return answer is { Skill: >= 0 } and not ResponseSfError;
    }

    /// <summary>
    /// Reads all skills anew after an answer got lost: the server may have done what it was asked for, and would do it twice.
    /// </summary>
    /// <param name="find">The id of the skill in which that shows, or 0.</param>
    static void LookFor(Func<int> find, Action<int> found) => PendingRequests.Send(new RequestSkillForgeInit(), tables =>
    {
        if (tables is ResponseSfInit && find() is > 0 and var skill) found(skill);
        else DisplayMessage(PendingRequests.TryAgain);
    });

    [Bindable]
    public void DeleteSkill()
    {
        var (owner, entry) = (SelectedClass, new Entry(SelectedSkill, SelectedSlot));
        PendingRequests.Send(new RequestSkillForgeDelete(NumberOf(owner), entry.Slot), answer =>
        {
            if (answer == null) LookFor(() => SkillsOf(owner).Contains(entry) ? 0 : entry.Skill, OnSuccess);
        });
    }
}
