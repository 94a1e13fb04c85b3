using Everglow.World;

namespace Everglow.Story;

/// <summary>The dialogs and quests of a map.</summary>
public static class StoryOfArea
{
    /// <summary>The longest wait for an answer; the map can open without it.</summary>
    const float LongestWait = 4;

    extension(Area area)
    {
        /// <summary>Requests the dialogs (apops) of this map that are not known yet.</summary>
        public void LoadAreaApops()
        {
            int[] missing = [.. ApopIDs().Where(static id => ApopData.GetApopData(id) == null)];
            if (missing.Length > 0) Tellum.Instance?.sendRequest(new RequestGetApop(missing));
        }

        /// <summary>The quests that the map and its dialogs refer to.</summary>
        public List<int> GetAreaQuestIDs() => [.. area.QuestIDs.Concat(ApopIDs().SelectMany(static id => ApopData.GetApopData(id)?.GetQuestAllIDs() ?? [])).Distinct()];

        /// <summary>Loads all of them, for a map that is about to open.</summary>
        internal IEnumerator<Wait> LoadStory()
        {
            area.LoadAreaApops();
            yield return Wait.For(Soon(static () => ApopIDs().All(static id => ApopData.GetApopData(id) != null)));
            int[] quests = [.. area.GetAreaQuestIDs().Where(static id => Quests.Get(id) == null)];
            if (quests.Length > 0) Tellum.Instance?.sendRequest(new RequestGetQuests(quests));
            yield return Wait.For(Soon(() => quests.All(static id => Quests.Get(id) != null)));
        }
    }

    static IEnumerable<int> ApopIDs() => (Area.areaData?.monBranch ?? []).Select(static branch => branch.apopID).Where(static id => id > 0).Distinct();

    /// <summary>Waits until the condition is true, or the server does not seem to answer.</summary>
    static IEnumerator<Wait> Soon(Func<bool> condition)
    {
        var clock = Host.Current.Clock;
        for (float until = clock.Unscaled + LongestWait; !condition() && clock.Unscaled < until;) yield return Wait.NextFrame;
    }
}
