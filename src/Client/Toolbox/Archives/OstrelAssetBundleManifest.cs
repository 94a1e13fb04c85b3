/*
 * Models a manifest as a tree of plain data objects: the root holds hashes and a list of class
 * types, and a class type may point at a script. Nothing here parses or checks values. Properties
 * of reference types start as null, so a reader has to test each level, such as Hashes and then
 * AssetFileHash, before going deeper.
 */
namespace Everglow.Toolbox;

/// <summary>What the tools that pack archives write beside each.</summary>
public sealed class OstrelAssetBundleManifest
{
    public int ManifestFileVersion { get; set; }
    public long CRC { get; set; }
    public Hashes? Hashes { get; set; }
    public int HashAppended { get; set; }
    public Classtype[]? ClassTypes { get; set; }
    public string[]? Assets { get; set; }
    public object[]? Dependencies { get; set; }
}

public sealed class Hashes
{
    public Assetfilehash? AssetFileHash { get; set; }
    public Typetreehash? TypeTreeHash { get; set; }
}

public sealed class Assetfilehash
{
    public string? serializedVersion { get; set; }
    public string? Hash { get; set; }
}

public sealed class Typetreehash
{
    public string? serializedVersion { get; set; }
    public string? Hash { get; set; }
}

public sealed class Classtype
{
    public int Class { get; set; }
    public Script? Script { get; set; }
}

public sealed class Script
{
    public int instanceID { get; set; }
    public int fileID { get; set; }
    public string? guid { get; set; }
    public int type { get; set; }
}
