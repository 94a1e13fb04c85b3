namespace Everglow.Story;

// Quests, tasks, dialogs and cutscenes.

public sealed class RequestGetQuests : Request<ResponseGetQuests>
{
    readonly int[] wanted;

    public RequestGetQuests(IEnumerable<int> ids)
    {
        wanted = [.. ids];
        (Cmd, Params) = ("getQuests", [.. wanted.Select(static id => Text(id))]);
    }

    /// <summary>An answer without quests says that there are none of them.</summary>
    public override bool IsAnswer(ResponseGetQuests response) =>
        response.quests is not { Count: > 0 } told || Array.Exists(wanted, told.ContainsKey);
    public override string? WhenUnanswered() => null;
}

public sealed class RequestQuestAccept(int questID) : Request<ResponseQuestAccept>("acceptQuest", questID)
{
    public override bool IsAnswer(ResponseQuestAccept response) => response.QuestID == questID;
    public override bool IsRefusedInChat => true;
}

public sealed class RequestTryQuestComplete : Request<ResponseQuestComplete>
{
    readonly int id;

    public RequestTryQuestComplete(int questID, int choice = -1) : base("tryQuestComplete", questID)
    {
        id = questID;
        if (choice >= 0) Params!.Add(Text(choice));
    }

    public override bool IsAnswer(ResponseQuestComplete response) => response.ID == id;
}

public sealed class RequestAbandonQuest(string questID) : Request("qabandon", questID);
public sealed class RequestTrackQuest(int questID) : Request("trackQuest", questID);

public sealed class RequestObjective : Request
{
    public RequestObjective(string questID) : base("qobjective", questID)
    {
        if (!Util.IsInt(questID)) throw new ArgumentException("quest objective requires a valid quest ID.");
    }
}

public sealed class RequestResetSaga(string sagaID) : Request("resetsaga", sagaID);

public sealed class RequestGetApop(params int[] ids) : Request<ResponseGetApop>("getApop", string.Join(",", ids))
{
    /// <summary>An answer without dialogs says that there are none of them.</summary>
    public override bool IsAnswer(ResponseGetApop response) =>
        response.apopData is not { Count: > 0 } told || Array.Exists(ids, told.ContainsKey);
    public override string? WhenUnanswered() => null;
}

public sealed class RequestOpenApopQO : Request<ResponseOpenApop>
{
    public int ApopID;
    public int MonMapID;

    public RequestOpenApopQO(int apopID, int monMapID) : base("openApopQO", apopID, monMapID) => (ApopID, MonMapID) = (apopID, monMapID);
    public RequestOpenApopQO(int apopID, int monMapID, int ownerID) : base("openApopQO", apopID, monMapID, ownerID) =>
        (ApopID, MonMapID) = (apopID, monMapID);
    public override bool IsAnswer(ResponseOpenApop response) => response.ApopID == ApopID;
    public override bool IsRefusedInChat => true;
}

public sealed class RequestGetDialog(int id) : Request<ResponseGetDialog>("getDialog", id)
{
    readonly int id = id;

    /// <summary>An answer without a film says that there is none.</summary>
    public override bool IsAnswer(ResponseGetDialog response) => response.data == null || response.data.ID == id;
}

public sealed class RequestGetCutscene(int id) : Request<ResponseGetCinematic>("getCutscene", id)
{
    readonly int id = id;
    public override bool IsAnswer(ResponseGetCinematic response) => response.ID == null || response.ID == id;
}

public sealed class RequestWatchCutscene(int id) : Request("watchCutscene", id);
public sealed class RequestGetTasks() : Request("getTasks", new List<string>());

public sealed class RequestClaimTask(int taskID) : Request<ResponseTaskClaim>("claimTask", taskID)
{
    public override bool IsAnswer(ResponseTaskClaim response) => response.TaskID == taskID;
}
