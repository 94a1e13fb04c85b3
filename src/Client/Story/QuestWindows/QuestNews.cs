using Everglow.Audio;
using Everglow.Ui;

namespace Everglow.Story;

/// <summary>
/// Tells the player what the server decides about his quests: with sounds, on the open page or a ribbon, and in the chat.
/// </summary>
public sealed class QuestNews : Component
{
    protected override void OnEnabled()
    {
        Hear(ResponseQuestAccept.Accepted, Accept);
        Hear(ResponseQuestComplete.Answered, Complete);
    }

    static void Accept(Quest quest)
    {
        UIQuestTracker.CurrentQuest = quest;
        AudioManager.Play(quest.BeginsSaga ? "SFX_Quest_SagaStart" : "SFX_Quest_Accept");
        if (quest.QuestID == Quest.CurrentQuest?.QuestID)
            ChatLines.Add("<color=yellow>Quest Accepted! </color>" + StringReplace.Replace(quest.Name));
    }

    static void Complete(ResponseQuestComplete told)
    {
        if (!told.Success) return;
        var quest = Quests.Get(told.ID);
        var kind = (Quest.NotificationTypes)told.NotificationType;
        AudioManager.Play("SFX_Quest_Complete");
        if (quest == null) return;
        if (quest is { Gold: > 0, IndexType: Quest.QuestIndexTypes.Quest }) AudioManager.Play("SFX_Coins");
        if (kind == Quest.NotificationTypes.QuestComplete) VorlanAnalytics.SendQuestCompleteEvent(quest.Name, quest.QuestID);
        if (UIQuestDetail.Instance is { } page && page.IsShowing(quest.QuestID)) page.ShowQuestComplete();
        else if (kind == Quest.NotificationTypes.QuestComplete)
            UIQuestComplete.Show(quest, UIQuestTracker.Instance?.RewardTextPanel?.Transform);
    }
}
