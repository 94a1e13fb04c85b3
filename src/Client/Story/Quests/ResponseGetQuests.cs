/*
 * Hands the received quests to the store, which raises its update even for none.
 */
namespace Everglow.Story;

public sealed class ResponseGetQuests : Response
{
    public Dictionary<int, Quest>? quests;

    public ResponseGetQuests() => Cmd = "getQuests";

    public override void Execute() => Quests.Add(quests?.Values ?? Enumerable.Empty<Quest>());
}
