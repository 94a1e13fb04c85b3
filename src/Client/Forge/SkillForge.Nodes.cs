using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Skills;
using Everglow.Ui;

namespace Everglow.Forge;

// The page with the graph of the selected skill.
public sealed partial class SkillForge
{
    [Required] public NodeGraph graph = null!;
    [Required] public SkillHintsView hints = null!;
    [Required] public TextLabel graphTitle = null!, graphID = null!;
    [Required] public Button undo = null!, redo = null!, saveGraph = null!;
    /// <summary>Tells how to begin, while there are no nodes.</summary>
    [Required] public SceneObject graphHint = null!;
    /// <summary>Tells how to go on after the first node.</summary>
    [Required] public SceneObject nextHint = null!;

    /// <summary>Whether the graph holds that of the selected skill. It stays there while the form is shown.</summary>
    bool IsGraphOpen => work?.Stored.Graph != null;
    bool GraphIsChanged => work?.Now.Graph != work?.Stored.Graph;

    void PrepareGraph() => graph.History.Moved.Add(OnGraphMoved);

    void OnGraphMoved()
    {
        (graphHint.IsActive, nextHint.IsActive) = (graph.Nodes.Count == 0, graph.Nodes.Count == 1);
        if (!IsGraphOpen) return;
        work!.Change(work.Now with { Graph = graph.History.Now });
        ShowState();
    }

    [Bindable]
    public void SetupNodes()
    {
        if (!OpenGraph()) return;
        ShowGraphTitle();
        graphID.Text = $"Skill ID #{SelectedSkill}";
        bool isShownAgain = hints.SkillId == SelectedSkill;
        hints.SkillId = SelectedSkill;
        ShowPage(WN);
        if (!isShownAgain) graph.FrameContent();
    }

    void ShowGraphTitle()
    {
        string place = editContext == EditContext.Library ? "Skill Library" : SelectedClass;
        var muted = SkillForgeTheme.Instance.textMuted;
        graphTitle.Text = $"<color={muted}>{Util.PlainName(place)} /</color> {Util.PlainName(work!.Stored.Form.Name)}";
    }

    /// <summary>Reads the graph of the selected skill, unless it is open.</summary>
    /// <param name="left">The graph as it was left. One step back leads to the stored one.</param>
    bool OpenGraph(string? left = null)
    {
        if (IsGraphOpen) return true;
        var skill = CharacterClass.AllSkills![SelectedSkill];
        try
        {
            try { graph.LoadData(skill.Data, skill.ForgeData); }
            catch (FormatException) when (left != null) { graph.Clear(); }      // theirs is whole
            string read = graph.History.Now;
            if (left != null) graph.Restore(left);
            work!.Extend(it => it with { Graph = read });
        }
        catch (Exception error)
        {
            // Half a graph must never be saved in the place of the whole one.
            graph.Clear();
            Log.Error($"the graph of skill {SelectedSkill} cannot be read: {error}");
            DisplayMessage("This skill's graph cannot be read.");
            return false;
        }
        graph.History.Flush();
        return true;
    }

    /// <summary>Forgets the graph that was read, because the server has another one by now.</summary>
    void RenewGraph()
    {
        work!.Extend(static it => it with { Graph = null });
        graph.Clear();
        if (WN.IsActive) OpenGraph();
    }

    /// <summary>Takes over what is being typed or dragged.</summary>
    void FinishGraph()
    {
        graph.Exporting.Raise();
        graph.History.Flush();
    }

    [Bindable] public void Undo() => graph.History.Undo();
    [Bindable] public void Redo() => graph.History.Redo();

    [Bindable]
    public void ReturnSkills()
    {
        FinishGraph();
        ShowPage(WS);
        ShowState();
    }

    [Bindable]
    public void EditSave()
    {
        FinishGraph();
        Save(ReturnSkills);
    }

    /// <summary>Asks whether nodes that no header reaches may get lost.</summary>
    void AskAboutLoose(Action next)
    {
        int count = GraphIsChanged ? graph.GetDisconnectedNodes().Count : 0;
        if (count == 0) next();
        else UIConfirmation.Ask("Warning", $"There are {count} disconnected node(s) that won't be saved.\nContinue anyway?",
            "Save Anyway", next, "Cancel");
    }

    /// <summary>Writes the skill as it is to be stored. A graph without a change stays as the server has it.</summary>
    SkillText Written()
    {
        var (form, stored) = (Form, SkillText.Of(SelectedSkill));
        var (data, layout) = (stored?.Data ?? "[]", stored?.Layout ?? "[]");
        if (GraphIsChanged)
        {
            var (nodes, places) = graph.Export();
            (data, layout) = (SkillText.Write(nodes), SkillText.Write(places));
        }
        return new(form.Action, form.Name, form.Description, form.Icon, data, layout);
    }
}
