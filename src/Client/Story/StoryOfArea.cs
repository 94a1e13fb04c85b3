using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>The dialogs and quests of a map, and the NPCs that only some players see.</summary>
public static class StoryOfArea
{
    /// <summary>Time between two looks at the requirements of NPCs.</summary>
    const float LookEvery = 1;

    /// <summary>So many questions without an answer, and the map opens all the same.</summary>
    const int OpensAfter = 2;

    /// <summary>Whether the server has told what people here say and need.</summary>
    [field: PerVisit] internal static bool IsLoaded { get; private set; }

    extension(Area area)
    {
        /// <summary>Requests the dialogs (apops) of this map that are not known yet.</summary>
        public void LoadAreaApops()
        {
            if (MissingApops() is { Length: > 0 } missing) PendingRequests.Send(new RequestGetApop(missing));
        }

        /// <summary>The quests that the map and its dialogs refer to.</summary>
        public List<int> GetAreaQuestIDs() =>
            [.. area.QuestIDs.Concat(ApopIDs().SelectMany(static id => ApopData.GetApopData(id)?.GetQuestAllIDs() ?? [])).Distinct()];

        /// <summary>Loads all of them, for a map that is about to open.</summary>
        /// <remarks>Nobody here can be talked to without them, so it asks until they come; the map opens sooner.</remarks>
        internal IEnumerator<Wait> LoadStory()
        {
            int unanswered = 0;
            IsLoaded = false;
            area.Run(Load());
            while (!IsLoaded && unanswered < OpensAfter) yield return Wait.NextFrame;
            if (!IsLoaded) ChatLines.Warn("The server is slow to answer. Until it does, people here may not know what they need.");

            IEnumerator<Wait> Load()
            {
                yield return Wait.For(Ask(static () => MissingApops() is { Length: > 0 } apops ? new RequestGetApop(apops) : null,
                    () => unanswered++));
                yield return Wait.For(Ask(() => area.MissingQuests() is { Length: > 0 } quests ? new RequestGetQuests(quests) : null,
                    () => unanswered++));
                IsLoaded = true;
                PlayerQuestData.Refresh();
            }
        }

        int[] MissingQuests() => [.. area.GetAreaQuestIDs().Where(static id => Quests.Get(id) == null)];

        /// <summary>Shows and hides NPCs when the player begins or ceases to meet their requirements.</summary>
        internal IEnumerator<Wait> WatchPeople()
        {
            yield return Wait.Seconds(LookEvery / 2);
            while (true)
            {
                foreach (var npc in area.Monsters.Values)
                    if (npc is { data.NPCRequirementData: not (null or ""), currentState: not Entity.State.Dead } && npc.inSameFrame()
                        && area.CurrentCell != null)
                        Look(npc);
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

    static IEnumerable<int> ApopIDs() =>
        (Area.areaData?.monBranch ?? []).Select(static branch => branch.apopID).Where(static id => id > 0).Distinct();
    static int[] MissingApops() => [.. ApopIDs().Where(static id => ApopData.GetApopData(id) == null)];

    /// <summary>Asks until the server answers, or until there is nothing left to ask.</summary>
    static IEnumerator<Wait> Ask<T>(Func<Request<T>?> question, Action unanswered) where T : Response
    {
        bool hasCome = false;
        while (!hasCome && question() is { } request)
        {
            bool isOver = false;
            bool isSent = PendingRequests.Send(request, answer => (isOver, hasCome) = (true, answer != null));
            do yield return Wait.NextFrame;
            while (isSent && !isOver);
            if (isSent && !hasCome) unanswered();
        }
    }
}
