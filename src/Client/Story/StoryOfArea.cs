using Everglow.World;

namespace Everglow.Story;

/// <summary>What the people of a map have to say, and the quests that they speak of.</summary>
public static class StoryOfArea
{
    /// <summary>How long an answer may take; the map can do without.</summary>
    const float LongestWait = 4;

    extension(Area area)
    {
        /// <summary>Asks for what the people of the map have to say, as far as it is not known.</summary>
        public void LoadAreaApops()
        {
            int[] missing = [.. ApopIDs().Where(static id => ApopData.GetApopData(id) == null)];
            if (missing.Length > 0) Tellum.Instance?.sendRequest(new RequestGetApop(missing));
        }

        /// <summary>The quests that the map and its people speak of.</summary>
        public List<int> GetAreaQuestIDs() => [.. area.QuestIDs.Concat(ApopIDs().SelectMany(static id => ApopData.GetApopData(id)?.GetQuestAllIDs() ?? [])).Distinct()];

        /// <summary>Brings all of it, for a map that is about to open.</summary>
        internal IEnumerator<Wait> BringStory()
        {
            area.LoadAreaApops();
            yield return Wait.For(Soon(static () => ApopIDs().All(static id => ApopData.GetApopData(id) != null)));
            int[] quests = [.. area.GetAreaQuestIDs().Where(static id => Quests.Get(id) == null)];
            if (quests.Length > 0) Tellum.Instance?.sendRequest(new RequestGetQuests(quests));
            yield return Wait.For(Soon(() => quests.All(static id => Quests.Get(id) != null)));
        }
    }

    static IEnumerable<int> ApopIDs() => (Area.areaData?.monBranch ?? []).Select(static branch => branch.apopID).Where(static id => id > 0).Distinct();

    /// <summary>Waits until it is so, or the server seems not to answer.</summary>
    static IEnumerator<Wait> Soon(Func<bool> isSo)
    {
        var clock = Host.Current.Clock;
        for (float until = clock.Unscaled + LongestWait; !isSo() && clock.Unscaled < until;) yield return Wait.NextFrame;
    }
}
