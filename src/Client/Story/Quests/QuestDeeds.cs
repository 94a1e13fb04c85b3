using Everglow.World;

namespace Everglow.Story;

/// <summary>Tells the server what the player has done for a quest, until it answers.</summary>
public static class QuestDeeds
{
    const int Attempts = 3;

    /// <summary>How far each objective is when the server has answered everything.</summary>
    [PerVisit] static readonly Dictionary<int, int> expected = [];

    /// <summary>The player has used something on a map.</summary>
    /// <param name="number">What the map names together with the machine: a quest or an objective.</param>
    public static void Use(int number, string machine) =>
        Tell(() => Tellum.Instance?.queueMachineInteraction(number, machine),
            () => PlayerQuestData.Mine.ObjectiveOfMachine(number, machine), Attempts - 1);

    public static void Watch(int film) =>
        Tell(() => Tellum.Instance?.sendRequest(new RequestWatchCutscene(film)), () => PlayerQuestData.Mine.ObjectiveOfFilm(film),
            Attempts - 1);

    static void Tell(Action report, Func<QuestTurninItem?> objective, int more)
    {
        report();
        if (more == 0 || objective() is not { IsDone: false } open) return;
        expected[open.QOID] = Math.Max(expected.GetValueOrDefault(open.QOID), open.Have) + 1;
        Game.Instance?.Run(AskAgain(open.QOID, report, objective, more));
    }

    /// <summary>Without an answer the quest would stay unfinished. Told again, the server says how far it is.</summary>
    static IEnumerator<Wait> AskAgain(int asked, Action report, Func<QuestTurninItem?> objective, int more)
    {
        yield return Wait.Seconds(PendingRequests.Patience);
        if (!expected.Remove(asked, out int quantity)) yield break;
        // The quest may be over by now.
        if (objective() is { } open && open.Have < quantity) Tell(report, objective, more - 1);
    }
}
