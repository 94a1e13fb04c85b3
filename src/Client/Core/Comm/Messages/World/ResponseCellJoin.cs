/*
 * Carries a "CellJoin" message: frame and pad, a position, the entities of the cell and its
 * monster branches. It only holds data and overrides no Execute.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseCellJoin : Response
{
    public string? Frame;
    public string? Pad;
    public float x;
    public float y;
    public bool isGoTo;
    public bool serverSpawn;
    public List<cellEntityData>? entities;
    public List<Monbranch>? monsterSpawns;

    public ResponseCellJoin() => Cmd = "CellJoin";
}

/// <summary>How somebody in the cell is doing.</summary>
public sealed class cellEntityData
{
    public string? targetString;
    public float x;
    public float y;
    public int HP;
    public int PendingHP;
    public int RP;
    public Entity.State State;
    public Entity.Direction direction;
    public ComVector2? moveDirection;
    public float moveSpeed;
    /// <summary>
    /// Null in these fields means that the record did not give them, which is not the same as a
    /// scale or an ID of 0.
    /// </summary>
    public AssetBundleData? monTransformBundle;
    public string? monTransformLinkage;
    public float? monTransformScale;
    public string? monTransformButtonIcon;
    public int? monTransformButtonApopID;
    public Dictionary<string, float>? auraOpacity;
    public List<AuraIconData>? auraIcons;
}
