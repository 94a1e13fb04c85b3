using Everglow.World;

namespace Everglow.Story;

/// <summary>Shows on the menu that a quest other than the followed one can be turned in.</summary>
public sealed class UIQuestsMenuButton : Component
{
    [Required] public SceneObject TurnInBadge = null!;

    protected override void OnEnabled()
    {
        if (Game.Instance is { } game) Hear(game.RefreshQuests, RefreshTurnInBadge);
        Hear(UIQuestTracker.TrackedQuestChanged, RefreshTurnInBadge);
        RefreshTurnInBadge();
    }

    void RefreshTurnInBadge() =>
        TurnInBadge.IsActive = PlayerQuestData.Mine.HasQuestReadyForTurnin(UIQuestTracker.CurrentQuest?.QuestID ?? -1);
}
