using Everglow.Entities;
using Everglow.World;

namespace Everglow.Story;

/// <summary>The dialogs and quests of a map, and the NPCs that only some players see.</summary>
public static class StoryOfArea
{
    /// <summary>Time between two looks at the requirements of NPCs.</summary>
    const float LookEvery = 1;

    extension(Area area)
    {
        /// <summary>Requests the dialogs (apops) of this map that are not known yet.</summary>
        public void LoadAreaApops()
        {
            if (MissingApops() is { Length: > 0 } missing) PendingRequests.Send(new RequestGetApop(missing));
        }

        /// <summary>The quests that the map and its dialogs refer to.</summary>
        public List<int> GetAreaQuestIDs() => [.. area.QuestIDs.Concat(ApopIDs().SelectMany(static id => ApopData.GetApopData(id)?.GetQuestAllIDs() ?? [])).Distinct()];

        /// <summary>Loads all of them, for a map that is about to open.</summary>
        internal IEnumerator<Wait> LoadStory()
        {
            if (MissingApops() is { Length: > 0 } apops) yield return Wait.For(Answer(new RequestGetApop(apops)));
            int[] quests = [.. area.GetAreaQuestIDs().Where(static id => Quests.Get(id) == null)];
            if (quests.Length > 0) yield return Wait.For(Answer(new RequestGetQuests(quests)));
        }

        /// <summary>Shows and hides NPCs when the player begins or ceases to meet their requirements.</summary>
        internal IEnumerator<Wait> WatchPeople()
        {
            yield return Wait.Seconds(LookEvery / 2);
            while (true)
            {
                foreach (var npc in area.Monsters.Values)
                    if (npc is { data.NPCRequirementData: not (null or ""), currentState: not Entity.State.Dead } && npc.inSameFrame() && area.CurrentCell != null) Look(npc);
                yield return Wait.Seconds(LookEvery);
            }
        }
    }

    extension(Monster npc)
    {
        /// <summary>Whether this player sees the NPC.</summary>
        public bool HasRequirements() => npc.Part(static it => new Gate((Monster)it)).Needs.hasRequirements();
    }

    /// <summary>What a player must meet to see an NPC.</summary>
    sealed class Gate(Monster npc)
    {
        public readonly Requirements Needs = Requirements.CreateRequirements(npc.data.NPCRequirementData);
    }

    static void Look(Monster npc)
    {
        bool isHere = npc.eGO.IsAlive() || npc.avtGO.IsAlive();
        if (npc.HasRequirements() == isHere) return;
        if (isHere) npc.DestroyGameObject();
        else npc.spawnMonster();
    }

    static IEnumerable<int> ApopIDs() => (Area.areaData?.monBranch ?? []).Select(static branch => branch.apopID).Where(static id => id > 0).Distinct();
    static int[] MissingApops() => [.. ApopIDs().Where(static id => ApopData.GetApopData(id) == null)];

    /// <summary>Waits until the answer has come, or the server does not seem to give any. Without it nobody here can be talked to, so it is asked for twice.</summary>
    static IEnumerator<Wait> Answer<T>(Request<T> request) where T : Response
    {
        bool hasCome = false;
        for (int attempt = 0; attempt < 2 && !hasCome; attempt++)
        {
            bool isOver = false;
            if (!PendingRequests.Send(request, answer => (isOver, hasCome) = (true, answer != null))) yield break;
            while (!isOver) yield return Wait.NextFrame;
        }
    }
}
