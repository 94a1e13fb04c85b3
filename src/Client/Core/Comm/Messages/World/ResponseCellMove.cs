/*
 * Carries a "CellMove" message for one user: name, position, frame and pad, with the same
 * transform and aura fields as cellEntityData.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseCellMove : Response
{
    public string? unm;
    public float x;
    public float y;
    public string? Frame;
    public string? Pad;
    /// <summary>
    /// Null where the message gives no value.
    /// </summary>
    public AssetBundleData? monTransformBundle;
    public string? monTransformLinkage;
    public float? monTransformScale;
    public string? monTransformButtonIcon;
    public int? monTransformButtonApopID;
    public Dictionary<string, float>? auraOpacity;
    public List<AuraIconData>? auraIcons;

    public ResponseCellMove() => Cmd = "CellMove";
}
