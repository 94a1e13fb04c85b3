using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Skills;
using Everglow.Ui;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

// The page with the graph of the selected skill.
public sealed partial class SkillForge
{
    /// <summary>Whole graphs, with those nodes that no chain leads to.</summary>
    static readonly Drafts graphDrafts = new("skill-graph");

    [Required] public NodeGraph graph = null!;
    [Required] public SkillHintsView hints = null!;
    [Required] public TextLabel graphTitle = null!, graphID = null!;
    [Required] public Button undo = null!, redo = null!, saveGraph = null!;
    /// <summary>Tells how to begin, while there are no nodes.</summary>
    [Required] public SceneObject graphHint = null!;
    /// <summary>Tells how to go on after the first node.</summary>
    [Required] public SceneObject nextHint = null!;

    /// <summary>The skill in the graph; 0 for none. It stays there while its form is shown.</summary>
    int openedSkill;
    /// <summary>The graph as the server has it.</summary>
    string storedGraph = "";

    bool GraphIsChanged => openedSkill > 0 && graph.History.Now != storedGraph;

    void PrepareGraph() => graph.History.Moved.Add(OnGraphMoved);

    void OnGraphMoved()
    {
        (graphHint.IsActive, nextHint.IsActive) = (graph.Nodes.Count == 0, graph.Nodes.Count == 1);
        if (openedSkill == 0) return;
        if (GraphIsChanged) graphDrafts.Keep(openedSkill, graph.History.Now);
        else graphDrafts.Drop(openedSkill);
        ShowState();
    }

    [Bindable]
    public void SetupNodes()
    {
        if (!OpenGraph()) return;
        string place = editContext == EditContext.Library ? "Skill Library" : SelectedClass;
        string muted = FieldValue.Write(SkillForgeTheme.Instance.textMuted);
        graphTitle.Text = $"<color=#{muted}>{Util.PlainName(place)} /</color> {Util.PlainName(stored!.Name)}";
        graphID.Text = $"Skill ID #{SelectedSkill}";
        bool isShownAgain = hints.SkillId == SelectedSkill;
        hints.SkillId = SelectedSkill;
        ShowPage(WN);
        if (!isShownAgain) graph.FrameContent();
    }

    /// <summary>Reads the graph of the selected skill, unless it is open. From a draft, one step back leads to the stored one.</summary>
    bool OpenGraph()
    {
        if (openedSkill == SelectedSkill) return true;
        var skill = CharacterClass.AllSkills![SelectedSkill];
        string? draft = graphDrafts.Find(SelectedSkill);
        try
        {
            graph.LoadData(skill.Data, skill.ForgeData);
            storedGraph = graph.History.Now;
            if (draft != null) graph.Restore(draft);
        }
        catch (Exception error)
        {
            // Half a graph must never be saved in the place of the whole one. Without a broken draft, the stored one opens.
            if (storedGraph != "") graphDrafts.Drop(SelectedSkill);
            ClearGraph();
            Log.Error($"the graph of skill {SelectedSkill} cannot be read: {error}");
            DisplayMessage("This skill's graph cannot be read.");
            return false;
        }
        openedSkill = SelectedSkill;
        graph.History.Flush();
        return true;
    }

    void ClearGraph()
    {
        (openedSkill, storedGraph) = (0, "");
        graph.Clear();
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

    /// <summary>Writes the nodes and their layout; without a change as the server has them.</summary>
    (string Data, string Layout) WriteGraph()
    {
        var skill = CharacterClass.AllSkills!.GetValueOrDefault(SelectedSkill);
        var (data, layout) = GraphIsChanged ? graph.Export() : (skill?.Data, skill?.ForgeData);
        return (Text(data), Text(layout));
    }

    static string Text(JArray? part) => (part ?? []).ToString(Formatting.None);
}
