using Everglow.Engine.Text;
using Everglow.Ui;

namespace Everglow.Story;

/// <summary>A quest in a list; its icon says how far the player is.</summary>
public sealed class QuestListItem : Component, IDevHoverInfo
{
    [Required] public TextLabel questName = null!;
    /// <summary>Its children are named after <see cref="NPCButton.QuestState"/>.</summary>
    [Required] public StateMachine IconState = null!;
    [Required] public WebEditButton _webEdit = null!;

    Quest? quest;

    internal Signal<Quest> Pressed { get; } = new();

    string IDevHoverInfo.DevHoverInfo() =>
        quest == null ? "" : $"Quest ID: {quest.QuestID}{(quest.NPCID == 0 ? "" : $"\nNPCID: {quest.NPCID}")}";

    public void setQuestData(Quest q)
    {
        quest = q;
        questName.Text = q.isQuestAvailable() ? q.Name ?? "" : $"<color=#A02C1C>{q.Name}</color>";
        (_webEdit.AddURL, _webEdit.AddParam) = ("Everglow/QuestEdit", $"?ID={q.QuestID}");
        setIcon(q);
    }

    void setIcon(Quest q) => IconState.Change((!q.IsAccepted ? NPCButton.QuestState.Exclamation
        : q.IsReadyForTurnin() ? NPCButton.QuestState.QuestionMark : NPCButton.QuestState.QuestionMarkGray).ToString());

    [Bindable]
    public void Press()
    {
        if (quest != null) Pressed.Raise(quest);
    }
}
