using Everglow.Editing;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Skills;
using Everglow.Ui;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

// The form of a skill, and how it is saved.
public sealed partial class SkillForge
{
    /// <summary>What is not saved: nothing, a new skill, or changes of one.</summary>
    enum Mode { Idle, Adding, Editing }

    /// <summary>What the form says. The slot, counted from 1, belongs to a class; drafts leave it out unless it was changed.</summary>
    sealed record SkillForm(string Name, string Icon, string Description, Skill.ActionType Action, string Class, string? Slot);

    /// <param name="Graph">The graph with those nodes that no chain leads to; null until it is opened.</param>
    /// <param name="Was">In drafts, the form as the server had it.</param>
    sealed record SkillWork(SkillForm Form, string? Graph, SkillForm? Was = null);

    const string StaleClientMessage = "This client build is older than the server's node layouts. Update the client before saving.";

    const string SlotsBegin = "The first slot is 1";

    /// <summary>How many pictures are named to somebody who mistypes one, and the slot with the last key.</summary>
    const int MostIcons = 5, LastSlot = 6;

    /// <summary>What the kinds of skills mean, in their order.</summary>
    static readonly string[] actions =
    [
        "one press, one blow", "goes on by itself; for slot 1", "one press; a friend may be the target", "lasts while the key is held",
        "lasts while the key is held", "also during other skills", "needs a target, and goes on while the key is held",
    ];

    [Required] public TextLabel skillTitle = null!, skillID = null!, iconLabel = null!, actionLabel = null!, slotLabel = null!;
    [Required] public SkillIcon icon = null!;
    [Required] public SceneObject iconFault = null!, openGraph = null!, firstSave = null!;
    [Required] public SceneObject removeSkill = null!, freshAnswers = null!;
    [Required] public TextInput nameField = null!, iconField = null!, descriptionField = null!, slotField = null!;
    [Required] public ComboBox action = null!;
    [Required] public Button saveSkill = null!;

    /// <summary>The selected skill, or a new one.</summary>
    StoredWork<SkillWork>? work;
    /// <summary>Whether the form is that of a new skill.</summary>
    bool isAdding;
    bool isFilling;

    SkillForm Form => new(nameField.Text, iconField.Text, descriptionField.Text, (Skill.ActionType)action.Value,
        editContext == EditContext.Class ? SelectedClass : "", editContext == EditContext.Class ? slotField.Text : "");

    /// <summary>The number of its draft. New skills have no id yet, but each class has one draft, and so has the library.</summary>
    int DraftNumber => SelectedSkill > 0 ? SelectedSkill : editContext == EditContext.Class ? -NumberOf(SelectedClass) : 0;

    Mode mode => isAdding ? Mode.Adding : work is { IsChanged: true } ? Mode.Editing : Mode.Idle;
    public bool HasUnsavedChanges() => mode != Mode.Idle;

    /// <summary>Where the class has the skill; for a new one, its first free slot.</summary>
    string ServersSlot => $"{(isAdding ? SfClassSlots.FirstFree(SelectedClass) : SelectedSlot) + 1}";

    void PrepareForm()
    {
        action.SetOptions(Enum.GetNames<Skill.ActionType>());
        foreach (var field in (ReadOnlySpan<TextInput>)[nameField, iconField, descriptionField, slotField])
            field.Changed.Add(_ => OnValueChanged());
        action.Changed.Add(_ => OnValueChanged());
    }

    void FillSkillForm(Skill skill) =>
        Fill(new(skill.Name ?? "", skill.Icon ?? "", skill.Description ?? "", skill.Action, "", ServersSlot));

    [Bindable]
    public void AddNewSkill()
    {
        (isAdding, WS_Content.IsActive, WS_AddContent.IsActive) = (true, true, false);
        Fill(new("", "", "", Skill.ActionType.Regular, "", ServersSlot));
        MarkSelected();
    }

    /// <summary>Shows a skill as the server has it, or as it was left.</summary>
    void Fill(SkillForm form)
    {
        Write(form);
        work = new(new(Form, null), drafts, DraftNumber, WithoutUnchanged) { MadeFrom = VersionOf(SelectedSkill) };
        TakeUpDraft();
        freshAnswers.IsActive = true;
        ShowState();
    }

    void Write(SkillForm form)
    {
        isFilling = true;
        nameField.Text = form.Name;
        iconField.Text = form.Icon;
        descriptionField.Text = form.Description;
        slotField.Text = form.Slot ?? "";
        action.Value = (int)form.Action;
        isFilling = false;
    }

    void OnValueChanged()
    {
        if (isFilling) return;
        work?.Change(work.Now with { Form = Form });
        ShowState();
    }

    /// <summary>Shows the picture that is typed, what can be done now, and whether there is something to save.</summary>
    void ShowState()
    {
        bool isOfClass = editContext == EditContext.Class, isUnsaved = HasUnsavedChanges();
        iconFault.IsActive = !icon.Show(iconField.Text);
        skillTitle.Text = isAdding ? "New Skill" : work?.Stored.Form.Name ?? "";
        skillID.Text = isAdding ? "New Skill ID" : $"Skill ID #{SelectedSkill}{(isUnsaved ? ", not saved yet" : "")}";
        (slotField.Object.IsActive, slotLabel.Object.IsActive, removeSkill.IsActive) = (isOfClass, isOfClass, isOfClass && !isAdding);
        iconLabel.Text = $"Icons, from back to front{(iconFault.IsActive ? Warning(IconsLike(iconField.Text)) : "")}";
        actionLabel.Text = $"Action <color={SkillForgeTheme.Instance.textMuted}>  {actions[action.Value]}</color>";
        slotLabel.Text = $"Slot{SlotWarning()}";
        (openGraph.IsActive, firstSave.IsActive) = (!isAdding, isAdding);
        saveSkill.IsDimmed = saveGraph.IsDimmed = !isUnsaved;
        (undo.IsDimmed, redo.IsDimmed) = (!graph.History.CanUndo, !graph.History.CanRedo);
    }

    static string Warning(string text) => $" <color={SkillForgeTheme.Instance.amber}>  {text}</color>";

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
        if (!FieldValue.Read(slotField.Text, ref slot) || slot is > 0 and < LastSlot) return "";
        if (slot < 1) return Warning(SlotsBegin);
        return Warning(slot == LastSlot ? "Takes the place of food and potions" : $"Only 1 to {LastSlot} have a key");
    }

    /// <summary>Another skill that the class has in the chosen slot.</summary>
    Skill? SkillInSlot()
    {
        int slot = 0;
        return editContext == EditContext.Class && FieldValue.Read(slotField.Text, ref slot)
            && SfClassSlots.Slots(SelectedClass)?[$"{slot - 1}"] is { Type: JTokenType.Integer } id
            && (int)id != SelectedSkill ? CharacterClass.AllSkills?.GetValueOrDefault((int)id) : null;
    }

    void Discard()
    {
        work!.Discard();
        work = null;
        graph.Clear();
        if (WN.IsActive) ShowPage(WS);
        if (isAdding) SelectSkill(-1);
        else FillSkillForm(CharacterClass.AllSkills![SelectedSkill]);
    }

    [Bindable] public void SaveSkill() => Save(static () => { });

    void Save(Action confirmed)
    {
        if (!HasUnsavedChanges()) DisplayMessage("No changes were made.");
        else if (GraphIsChanged && graph.HasUnknownComponents) DisplayMessage(StaleClientMessage);
        else if (IsOutdated) AskWhichVersion(() => Save(confirmed));
        else AskAboutLoose(() => AskAboutSlot(() =>
        {
            // A colleague may have saved while staff read the question.
            if (IsOutdated)
            {
                Host.Current.Post(() => Save(confirmed));
                return;
            }
            confirmed();
            PerformSave();
        }));
    }

    /// <summary>Asks before another skill leaves the class for this one. A colleague may have put it there just now.</summary>
    void AskAboutSlot(Action next)
    {
        if (SkillInSlot() is not { } other)
        {
            next();
            return;
        }
        Host.Current.Post(() => UIConfirmation.Ask(Title, $"""
            "{Util.PlainName(other.Name)}" is in slot {slotField.Text} now, and will leave {Util.PlainName(SelectedClass)}.
            Do you want to put "{Util.PlainName(nameField.Text)}" there?
            """, "Replace it", () =>
        {
            if (SkillInSlot()?.ID == other.ID) next();
            else AskAboutSlot(next);
        }, "Cancel"));
    }

    void PerformSave()
    {
        var (its, form) = (work!, Form);
        int slot = 0, number = NumberOf(SelectedClass), draft = its.Number;
        bool isOfClass = editContext == EditContext.Class, isAnswered = false;
        if (isOfClass && (!FieldValue.Read(slotField.Text, ref slot) || slot < 1))
        {
            DisplayMessage(FieldValue.Read(slotField.Text, ref slot) ? $"{SlotsBegin}." : "Slot must be a number.");
            return;
        }
        var (sent, known, it) = (its.Now, CharacterClass.AllSkills!.Keys.ToHashSet(), Written());
        its.Send<ForgeAnswer>((mode, editContext) switch
        {
            (Mode.Adding, EditContext.Class) => new RequestSkillForgeNew(number, it, slot - 1),
            (Mode.Adding, _) => new RequestSkillForgeNewLib(it),
            (_, EditContext.Class) => new RequestSkillForgeSave(number, SelectedSlot, slot - 1, SelectedSkill, it),
            _ => new RequestSkillForgeEdit(SelectedSkill, it),
        }, Store, IsTaken, answer =>
        {
            isAnswered = answer != null;
            if (answer == null) LookFor(() => isAnswered ? -1 : Saved(), Found);
            else if (IsDone(answer)) Keep(answer.Skill);
            // Perhaps it has left the class, and the news of that got lost.
            else if (isOfClass) PendingRequests.Send(new RequestSkillForgeInit(), static _ => { });
        });

        // It may have left its class by the time of the answer.
        SkillWork Store(SkillWork before) => new(before.Form.Class == sent.Form.Class ? sent.Form
            : sent.Form with { Class = before.Form.Class, Slot = before.Form.Slot }, sent.Graph ?? before.Graph);

        int Saved()
        {
            int id = draft > 0 ? draft : CharacterClass.AllSkills!.Keys.FirstOrDefault(id => !known.Contains(id) && SkillText.Of(id) == it);
            bool isInPlace = !isOfClass || (int?)SfClassSlots.Slots(form.Class)?[$"{slot - 1}"] == id;
            return isInPlace && SkillText.Of(id) == it ? id : 0;
        }

        void Found(int skill)
        {
            its.Confirm(Store(its.Stored));
            Keep(skill);
        }

        void Keep(int skill)
        {
            if (skill != draft) ForgetDraft(skill);
            its.Rebase(skill, VersionOf(skill));
            if (work != its && work?.Number == draft)                   // staff have left it and come back
            {
                work.Confirm(Store(work.Stored));
                work.Rebase(skill, VersionOf(skill));
            }
            if (work?.Number != skill) return;

            // What was edited since then stays, and can be saved.
            (SelectedSkill, SelectedSlot, isAdding) = (skill, editContext == EditContext.Class ? slot - 1 : -1, false);
            ListSkills();
            ShowState();
        }
    }

    /// <summary>Whether the server has done what it was asked for. Why it has refused, it has told.</summary>
    static bool IsDone(ForgeAnswer answer)
    {
        if (answer.Skill < 0) DisplayMessage("The server has not saved this skill.");
        return IsTaken(answer);
    }

    static bool IsTaken(ForgeAnswer answer) => answer is { Skill: >= 0 } and not ResponseSfError;

    /// <summary>
    /// Reads all skills anew after an answer got lost: the server may have done what it was asked for, and would do it twice.
    /// </summary>
    /// <param name="find">The id of the skill in which that shows; 0 if there is none, -1 if the answer has come after all.</param>
    static void LookFor(Func<int> find, Action<int> found) => PendingRequests.Send(new RequestSkillForgeInit(), _ =>
    {
        int skill = find();
        if (skill > 0) found(skill);
        else if (skill == 0) DisplayMessage(PendingRequests.TryAgain);
    });

    [Bindable]
    public void DeleteSkill()
    {
        var (owner, asked) = (SelectedClass, new Entry(SelectedSkill, SelectedSlot));
        UIConfirmation.Ask(Title, $"""
            Remove "{Util.PlainName(CharacterClass.AllSkills![asked.Skill].Name)}" from {Util.PlainName(owner)}?
            All players of this class lose it at once. It stays in the skill library.
            """, "Remove", () =>
        {
            // A colleague may have put another one into its slot meanwhile.
            var now = SkillsOf(owner);
            var entry = now.Contains(asked) ? asked : now.Find(entry => entry.Skill == asked.Skill);
            if (entry.Skill > 0) Remove(owner, entry);
        }, "Cancel");
    }

    void Remove(string owner, Entry entry) => PendingRequests.Send(new RequestSkillForgeDelete(NumberOf(owner), entry.Slot), answer =>
    {
        if (answer == null) LookFor(() => SkillsOf(owner).Contains(entry) ? 0 : entry.Skill, OnSuccess);
    });
}
