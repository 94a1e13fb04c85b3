namespace Everglow.Story;

/// <summary>Created by the client only; the server's messages of that command are ignored.</summary>
public sealed class ResponseQuestObjective : Response
{
    public int QuestID;
    public int QOID;
    public int Qty;

    public ResponseQuestObjective(int questID, int qoID, int qty) => (Cmd, QuestID, QOID, Qty) = ("QuestObjective", questID, qoID, qty);
}
