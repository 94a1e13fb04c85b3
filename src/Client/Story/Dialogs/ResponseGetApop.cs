using System.Runtime.Serialization;

namespace Everglow.Story;

public sealed class ResponseGetApop : Response
{
    /// <summary>Each dialog is a text of its own.</summary>
    public Dictionary<int, string>? apopData;

    Dictionary<int, ApopData> dialogs = [];

    public ResponseGetApop() => Cmd = "getApop";

    // A map asks for the dialogs of all its NPCs at once. Read here, on the thread of the messages, they cost no frame any time.
    [OnDeserialized] void ReadAll(StreamingContext _) => dialogs = ApopData.Read(apopData ?? []);

    public override void Execute() => ApopData.AddApopData(dialogs);
}
