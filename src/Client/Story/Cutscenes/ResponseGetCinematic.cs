using Everglow.Assets;

namespace Everglow.Story;

public sealed class ResponseGetCinematic : Response
{
    /// <summary>An animated film, or else a talk.</summary>
    public CinematicData? data;
    public CellData? cutsceneData;

    public ResponseGetCinematic() => Cmd = "getCutscene";

    /// <summary>Null when the server has neither.</summary>
    internal int? ID => data?.ID ?? cutsceneData?.ID;

    /// <summary>The last one that the server sent.</summary>
    [field: PerVisit] public static CinematicData? CurrentCinematicData { get; private set; }

    public override void Execute()
    {
        // Whoever asked does something else by now.
        if (PendingRequests.IsLate(this)) return;
        CurrentCinematicData = data;
        if (data != null) Cinematic.Load(data);
        else if (cutsceneData != null) Cutscene.Play(cutsceneData);
    }
}

public sealed class CinematicData
{
    public int ID;
    public string? Name;
    public string? PrefabName;
    public int BundleID;
    public string? JsonData;
    public AssetBundleData? Bundle;
}
