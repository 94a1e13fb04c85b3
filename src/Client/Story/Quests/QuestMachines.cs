using Everglow.World;

namespace Everglow.Story;

/// <summary>Tells the server what the player has used on a map for a quest.</summary>
public static class QuestMachines
{
    const float Patience = 5;
    const int Attempts = 3;

    /// <summary>How far each objective is when the server has answered everything.</summary>
    [PerVisit] static readonly Dictionary<int, int> expected = [];

    /// <param name="number">What the map names together with the machine: a quest or an objective.</param>
    public static void Use(int number, string machine) => Tell(number, machine, Attempts - 1);

    static void Tell(int number, string machine, int more)
    {
        Tellum.Instance?.queueMachineInteraction(number, machine);
        if (more == 0 || PlayerQuestData.Mine.ObjectiveOfMachine(number, machine) is not { IsDone: false } objective) return;
        expected[objective.QOID] = Math.Max(expected.GetValueOrDefault(objective.QOID), objective.Have) + 1;
        Game.Instance?.Run(AskAgain(objective.QOID, number, machine, more));
    }

    /// <summary>Without an answer the machine would stay used and the quest unfinished. Told again, the server says how far the quest is.</summary>
    static IEnumerator<Wait> AskAgain(int objective, int number, string machine, int more)
    {
        yield return Wait.Seconds(Patience);
        if (!expected.Remove(objective, out int quantity)) yield break;
        // The quest may be over by now.
        if (PlayerQuestData.Mine.ObjectiveOfMachine(number, machine) is { } open && open.Have < quantity) Tell(number, machine, more - 1);
    }
}
