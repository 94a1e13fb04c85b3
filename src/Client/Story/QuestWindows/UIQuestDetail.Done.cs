using Everglow.Engine.Animation;

namespace Everglow.Story;

// The page after the quest was turned in.
public sealed partial class UIQuestDetail
{
    /// <summary>Seconds in which a second press is still meant for the page before.</summary>
    const float ContinueDelay = 0.5f;

    [Required] public UIQuestCompletePanel questCompletePanel = null!;

    bool showingComplete, openedByChain;
    float shownTime;

    /// <summary>Whether the player sees that the quest is complete, and has yet to go on.</summary>
    public bool ShowingQuestComplete => showingComplete;

    public bool IsShowing(int questID) => quest?.QuestID == questID;

    /// <summary>Shows what the player has got, in place of the objectives.</summary>
    public void ShowQuestComplete()
    {
        if (quest is not { } done) return;
        (showingComplete, shownTime) = (true, Clock.Unscaled);
        lockedHeight ??= rootRect.Size.Y;
        CloseItemPage();
        ShowSections(false);
        foreach (var row in (SceneObject[])[footerRowMain, footerRowSub])
            foreach (var button in row.Transform.Children) button.Object.IsActive = button.Object == button_turnIn.Object;
        button_turnIn.Text = "Continue";
        bool isLast = Quests.GetNextQuest(done) == null;
        Show(button_close, isLast);
        Show(button_back, isLast && UIQuests.Instance != null);
        questCompletePanel.Play(done, selectReward, this);
        ShapeNow();
    }

    void ShowSections(bool on)
    {
        foreach (var part in (SceneObject[])[questName.Object, flourish, dialogueBubble, questObjectivesSection, rewardsSection])
            part.IsActive = on;
        questCompletePanel.Object.IsActive = !on;
        if (on) return;
        foreach (var part in (SceneObject[])[newQuestLabel, TurnInAtNPCContainer, TextBubbleLead, warning]) part.IsActive = false;
    }

    /// <summary>Goes on from a completed quest to the next one of its chain, on the same page.</summary>
    /// <returns>
    /// Whether this is what the press was for. A second press, made before the player can have read the new page, is for the first.
    /// </returns>
    public bool ContinueAfterComplete()
    {
        if ((showingComplete || openedByChain) && Clock.Unscaled - shownTime < ContinueDelay) return true;
        if (!showingComplete || quest is not { } done) return false;
        showingComplete = false;
        var next = UIQuestComplete.AcceptNextQuestAfter(done);
        if (Apop.IsActive) KillApopOnClose = true;
        if (next == null || done.AutoTurnIn) CloseInstant();
        else ShowNext(next);
        return true;
    }

    void ShowNext(Quest next)
    {
        (quest, mode, npc, selectReward) = (next, QuestMode.Quest, null, -1);
        (openedByChain, shownTime) = (true, Clock.Unscaled);
        CloseItemPage();
        Fill();
        newQuestLabel.Transform.Scale = new(0.6f);
        Tween.Scale(newQuestLabel.Transform, System.Numerics.Vector3.One, 0.35f).Ease(Ease.OutBack);
    }
}
