using Everglow.Editing;
using Everglow.Skills;
using Everglow.Ui;
using Newtonsoft.Json;

namespace Everglow.Forge;

// What was not saved when staff left a skill, and what to do when the server has another version of it by then.
public sealed partial class SkillForge
{
    /// <summary>Earlier games kept the graphs of skills apart.</summary>
    static readonly Drafts formerGraphs = new("skill-graph", goWithWorld: true);

    /// <summary>Skills that are not saved.</summary>
    Drafts drafts = null!;

    /// <summary>Whether the server has something else by now than what the changes were made from.</summary>
    bool IsOutdated => SelectedSkill > 0 && work is { IsChanged: true } && work.MadeFrom?.Text != VersionOf(SelectedSkill).Text;

    /// <summary>What the server has of a skill, as far as it has told.</summary>
    static StoredVersion VersionOf(int skill) => SkillText.Of(skill) is not { } text ? new("", "", DateTime.Now)
        : new(JsonConvert.SerializeObject(text), text.Name, CharacterClass.AllSkills![skill].Told);

    /// <summary>Forgets what was left of a skill with a number that has just been given to another one.</summary>
    void ForgetDraft(int skill)
    {
        drafts.Drop(skill);
        formerGraphs.Drop(skill);
    }

    /// <summary>A draft must bring back neither a slot nor nodes that a colleague has changed since, and the author has not.</summary>
    static SkillWork WithoutUnchanged(SkillWork now, SkillWork stored) => new(
        now.Form.Slot == stored.Form.Slot ? now.Form with { Slot = null } : now.Form,
        now.Graph == stored.Graph ? null : now.Graph, stored.Form);

    /// <summary>The form with what the server has now, but for what staff have changed.</summary>
    static SkillForm Merge(SkillForm mine, SkillForm was, SkillText now) => mine with
    {
        Name = mine.Name == was.Name ? now.Name : mine.Name,
        Icon = mine.Icon == was.Icon ? now.Icon : mine.Icon,
        Description = mine.Description == was.Description ? now.Description : mine.Description,
        Action = mine.Action == was.Action ? now.Action : mine.Action,
    };

    /// <summary>Takes over what colleagues have changed in the form, and staff have not.</summary>
    void TakeOverUntouched()
    {
        if (SkillText.Of(SelectedSkill) is not { } now) return;
        var was = work!.Stored.Form;
        work.Extend(it => it with { Form = Merge(it.Form, was, now) });
        Write(work.Now.Form);
        ShowState();
    }

    /// <summary>Shows the selected skill as it was left.</summary>
    void TakeUpDraft()
    {
        var (left, graphOnly) = (work!.TakeDraft(), formerGraphs.Find(SelectedSkill));
        if (left == null && graphOnly == null) return;
        if (graphOnly != null) work.MadeFrom = null;
        if (Read(left, graphOnly) is not { } its) return;
        if (isAdding && IsAnySkill(its.Form))
        {
            drafts.Drop(work.Number);              // the server has taken it although its answer never came
            return;
        }
        var stored = work.Stored.Form;
        var form = its.Was != null && SkillText.Of(SelectedSkill) is { } now ? Merge(its.Form, its.Was, now) : its.Form;
        Write(form.Class == stored.Class && form.Slot != null ? form : form with { Slot = stored.Slot });
        if (its.Graph != null) OpenGraph(its.Graph);
        work.Restore(work.Now with { Form = Form }, left?.Changed);
        formerGraphs.Drop(SelectedSkill);

        if (!IsOutdated) return;
        // The server may have taken it although its answer never came.
        if (Written() == SkillText.Of(SelectedSkill)) Discard();
        else AskWhichVersion();
    }

    static bool IsAnySkill(SkillForm form) => CharacterClass.AllSkills!.Values.Any(it =>
        (it.Name ?? "", it.Icon ?? "", it.Description ?? "", it.Action) == (form.Name, form.Icon, form.Description, form.Action));

    SkillWork? Read(Draft? left, Draft? graphOnly)
    {
        try
        {
            if (left == null) return new(work!.Stored.Form, graphOnly?.Work);
            var its = JsonConvert.DeserializeObject<SkillWork>(left.Work);
            return its is { Form: not null } ? its : new(JsonConvert.DeserializeObject<SkillForm>(left.Work)!, graphOnly?.Work);
        }
        catch (JsonException error)
        {
            Log.Error($"a skill that was not saved cannot be read: {error.Message}");
            return null;
        }
    }

    /// <summary>Lets staff choose between their version and the server's. While they have not, theirs cannot be saved.</summary>
    /// <param name="then">What follows when they go on with theirs.</param>
    void AskWhichVersion(Action? then = null)
    {
        TakeOverUntouched();
        var (its, theirs) = (work!, VersionOf(SelectedSkill));
        bool hasMoved = its.Now.Form.Slot != its.Stored.Form.Slot;
        string Named(string name, SkillWork it) => hasMoved ? $"{name} (slot {it.Form.Slot})" : name;
        string others = string.Join('\n', Differences().Prepend("\n")).TrimEnd();
        VersionQuestion.Ask(this, Title, $"""
            You have not saved your version of this skill, and the server has another one.

            {its.Compare(Named(its.Now.Form.Name, its.Now), theirs with { Name = Named(theirs.Name, its.Stored) })}{others}

            Which one do you want to go on with?
            """, () =>
        {
            its.MadeFrom = theirs;
            if (work == its && IsGraphOpen && !GraphIsChanged) RenewGraph();
            if (then != null) Host.Current.Post(then);
        }, Discard, () => work == its);
    }

    /// <summary>Tells what differs behind the names.</summary>
    IEnumerable<string> Differences()
    {
        if (SkillText.Of(SelectedSkill) is not { } theirs) yield break;
        var mine = Written();
        static string Quote(string text) => text == "" ? "none" : $"\"{Util.PlainTitle(text)}\"";
        if (mine.Icon != theirs.Icon) yield return VersionQuestion.Both("Icons", Quote(mine.Icon), Quote(theirs.Icon));
        if (mine.Action != theirs.Action) yield return VersionQuestion.Both("Action", $"{mine.Action}", $"{theirs.Action}");
        var (text, other) = (Quote(mine.Description), Quote(theirs.Description));
        if (text != other) yield return VersionQuestion.Both("Description", text, other);
        else if (mine.Description != theirs.Description) yield return "The descriptions differ further on.";
        if ((mine.Data, mine.Layout) != (theirs.Data, theirs.Layout)) yield return "The nodes differ.";
    }
}
