using Everglow.Engine.Text;
using Everglow.Figures;

namespace Everglow.Story;

/// <summary>The followed quest on the screen: its name, what to do next, and for whom.</summary>
public sealed class UIQuestTrackerListItem : Component
{
    [Required] public TextLabel TitleText = null!, TextMessage = null!;
    [Required] public NPCQuestHead QuestHead = null!;
    [Required] public SceneObject HeadMask = null!;
    /// <summary>Shown while the quest can be turned in.</summary>
    [Required] public SceneObject TurnInOn = null!, TurnInIcon = null!;
    /// <summary>Shown before.</summary>
    [Required] public SceneObject ExclamationSprite = null!;

    internal void Show(Quest quest, string message)
    {
        (TitleText.Text, TextMessage.Text) = (StringReplace.Replace(quest.Name), message);
        bool isReady = quest.IsReadyForTurnin();
        (TurnInOn.IsActive, TurnInIcon.IsActive, ExclamationSprite.IsActive) = (isReady, isReady, !isReady);
        SetupHead(quest, isReady);
    }

    void SetupHead(Quest quest, bool isReady)
    {
        int npc = isReady && quest.TurnInNPCID >= 0 ? quest.TurnInNPCID : quest.NPCID;
        HeadMask.IsActive = npc > 0;
        if (npc > 0 && QuestHead.NPCID != npc) QuestHead.SetNPCHead(npc);
    }

    [Bindable] public void ShowQuestDetail() => UIQuestTracker.OpenTrackedQuest();
}
