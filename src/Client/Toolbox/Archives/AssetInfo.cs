/*
 * Holds descriptive data about packed content as plain public fields on components, with no logic
 * beyond defaults. Subclasses for audio, cutscenes, items and NPCs choose their AssetType in the
 * constructor, so nobody has to fill it in. Text fields start as empty strings rather than null.
 * The nested API types are bare holders for an id and, for bundles, a message.
 */
namespace Everglow.Toolbox;

/// <summary>Who made the content of a template, and what it is.</summary>
[ForArchives]
public class AssetInfo : Component
{
    /// <summary>
    /// Numbered from 0 in this order, so CUTSCENE is 0 and UNKNOWN is 10; a member put in the
    /// middle shifts the numbers after it.
    /// </summary>
    public enum AssetInfoType { CUTSCENE, NPC, MAP, ITEM, HEAD, ARMOR, PET, AUDIO, MUSIC, SOUNDFX, UNKNOWN }

    public static string APIBaseURL = "";

    public AssetInfoType AssetType;
    public string BaseName = "", PrefabName = "", AssetBundleName = "";
    public int AssetBundleID;
    public string Name = "", Description = "", Credits = "", DateLastEdited = "", LastedEditedBy = "", DateCreated = "",
        PrefabCreatedBy = "", FullRepoPath = "", PrefabFilePath = "", OriginalFlashAsset = "";
}

[ForArchives]
public sealed class AudioAssetInfo : AssetInfo
{
    public AudioAssetInfo() => AssetType = AssetInfoType.AUDIO;
}

[ForArchives]
public sealed class CutsceneAssetInfo : AssetInfo
{
    public CutsceneAssetInfo() => AssetType = AssetInfoType.CUTSCENE;
}

[ForArchives]
public sealed class ItemAssetInfo : AssetInfo
{
    public ItemAssetInfo() => AssetType = AssetInfoType.ITEM;
}

[ForArchives]
public sealed class NPCAssetInfo : AssetInfo
{
    public NPCAssetInfo() => AssetType = AssetInfoType.NPC;
}

[ForArchives]
public sealed class MapAssetInfo : AssetInfo;

/// <summary>Short answers of the web API about content.</summary>
public static class AssetInfoDataTypes
{
    public sealed class API_AssetBundle
    {
        public int ID;
        public string msg = "";
    }

    public sealed class API_Monster
    {
        public int ID;
    }
}

/// <summary>Marks an object for the tools that pack archives.</summary>
[ForArchives]
public sealed class AssetBundleSetter : Component;
