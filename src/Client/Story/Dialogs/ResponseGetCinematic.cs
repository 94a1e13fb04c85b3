/*
 * Carries the data of one cutscene under the command "getCutscene"; it declares no Execute, so it
 * only holds what arrived.
 */
using Everglow.Assets;

namespace Everglow.Story;

public sealed class ResponseGetCinematic : Response
{
    public CinematicData? data;

    public ResponseGetCinematic() => Cmd = "getCutscene";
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
