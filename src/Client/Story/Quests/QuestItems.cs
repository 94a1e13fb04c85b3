using Everglow.Audio;
using Everglow.Entities;
using Everglow.Items;

namespace Everglow.Story;

/// <summary>What items mean for quests: those that arrive may complete an objective, those given away no longer count.</summary>
static class QuestItems
{
    static PlayerQuestData.Snapshot? before;

    public static void BeforeItems() => before = PlayerQuestData.Mine.Remember();

    public static void AfterItems(List<InventoryItem> items)
    {
        if (before?.NewSound is { } sound) AudioManager.Play(sound);
        before = null;
        if (items.Exists(static item => PlayerQuestData.Mine.HasAcceptedItemTurnin(item.ID))) PlayerQuestData.Refresh();
    }

    public static void AfterTurnIn(ResponseTurnIn told)
    {
        var quests = PlayerQuestData.Mine;
        if (told.clearAll)
        {
            quests.clearAllObjectives();
            return;
        }
        foreach (var item in told.items ?? []) quests.turninItem(item.ID);
        foreach (var objective in told.questObjectives ?? []) quests.turninObjective(objective.ID, objective.Qty);
        PlayerQuestData.Refresh();
    }
}
