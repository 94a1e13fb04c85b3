using Everglow.Story;
using Everglow.World;

namespace Everglow.Staff;

/// <summary>Staff has changed dialogs, cutscenes or quests.</summary>
public sealed class ResponseCacheReloaded : Response
{
    /// <summary>"apop", "dialog" for cutscenes, which are not kept, and anything else for quests.</summary>
    public string? rType;

    public ResponseCacheReloaded() => Cmd = "cacheReloaded";

    public override void Execute()
    {
        if (rType == "apop")
        {
            ApopData.Clear();
            Area.currentArea?.LoadAreaApops();
        }
        else if (rType != "dialog")
        {
            int[] wanted = [.. PlayerQuestData.Mine.Accepted.Select(static quest => quest.QuestID)
                .Union(Area.currentArea?.GetAreaQuestIDs() ?? [])];
            Quests.Clear();
            if (wanted.Length > 0) PendingRequests.Send(new RequestGetQuests(wanted));
        }
    }
}
