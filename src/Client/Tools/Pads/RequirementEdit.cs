using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Staff;
using Everglow.Story;

namespace Everglow.Tools;

/// <summary>A form that adds one requirement to a pad. The game's own editor has none; other archives may.</summary>
public abstract class RequirementEdit : Component
{
    /// <summary>Adds what the form says, if it is complete.</summary>
    public abstract void AddRequirement(PadData pad);

    protected static void Add(PadData pad, RequirementBase made) => (pad.requirements ?? pad.BuildRequirements()).All.Add(made.Serialize());

    /// <summary>The number in a field, or -1.</summary>
    protected static int Number(TextInput field) => Util.IsInt(field.Text) ? int.Parse(field.Text) : -1;
}

/// <summary>Asks for the state of a quest or of one of its objectives, or for a level.</summary>
public sealed class QuestReq : RequirementEdit
{
    public enum QuestReqMode
    {
        QuestAccepted, QuestNotAccepted, QuestComplete, QuestNotComplete, QuestObjectiveComplete, QuestObjectiveNotComplete, Level
    }

    public QuestReqMode mode;
    /// <summary>The first one also takes the level.</summary>
    [Required] public TextInput questID = null!, objectiveID = null!, failMessage = null!;
    [Required] public TextLabel LabelText = null!;

    bool IsObjectiveMode => mode is QuestReqMode.QuestObjectiveComplete or QuestReqMode.QuestObjectiveNotComplete;

    public void Setup(QuestReqMode mode)
    {
        this.mode = mode;
        LabelText.Text = IsObjectiveMode ? "Objective ID: " : mode == QuestReqMode.Level ? "Level: " : "Quest ID: ";
    }

    public override void AddRequirement(PadData pad)
    {
        int id = Number(questID), objective = Number(objectiveID);
        if (id < 1 || IsObjectiveMode && objective < 1) return;
        string message = failMessage.Text;
        Add(pad, mode switch
        {
            QuestReqMode.QuestAccepted => new RequirementQuestAccepted(id, message),
            QuestReqMode.QuestNotAccepted => new RequirementQuestNotAccepted(id, message),
            QuestReqMode.QuestComplete => new RequirementQuestComplete(id, message),
            QuestReqMode.QuestNotComplete => new RequirementQuestNotComplete(id, message),
            QuestReqMode.QuestObjectiveComplete => new RequirementQuestObjectiveComplete(id, objective, message),
            QuestReqMode.QuestObjectiveNotComplete => new RequirementQuestObjectiveNotComplete(id, objective, message),
            _ => new RequirementLevel(id, message),
        });
    }
}

/// <summary>Asks for a step of an achievement.</summary>
public sealed class AchReqEdit : RequirementEdit
{
    public enum AchMode { hasAch, NotAch }

    public AchMode mode;
    [Required] public TextInput AchString = null!, Index = null!;

    public void Setup(AchMode mode) => this.mode = mode;

    public override void AddRequirement(PadData pad)
    {
        int index = Number(Index);
        if (AchString.Text != "" && index >= 0) Add(pad, GetRequirement(AchString.Text, index));
    }

    RequirementBase GetRequirement(string ach, int index) =>
        mode == AchMode.NotAch ? new RequirementNotAch(ach, index) : new RequirementHasAch(ach, index);
}
