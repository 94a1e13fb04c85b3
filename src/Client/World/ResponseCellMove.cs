using Everglow.Assets;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

public sealed class ResponseCellMove : Response
{
    public string? unm;
    public float x;
    public float y;
    public string? Frame;
    public string? Pad;
    public AssetBundleData? monTransformBundle;
    public string? monTransformLinkage;
    public float? monTransformScale;
    public string? monTransformButtonIcon;
    public int? monTransformButtonApopID;
    public Dictionary<string, float>? auraOpacity;
    public List<AuraIconData>? auraIcons;

    public ResponseCellMove() => Cmd = "CellMove";

    public override void Execute()
    {
        if (Area.currentArea is not { } area || Entity.mainPlayer is not { } viewer
            || Entity.getPlayer(unm) is not { isMainPlayer: false } player)
            return;
        area.addEntity(player);
        // Whose map has loaded sooner still comes after a player who waits for his own.
        if (area.CurrentCell != null) area.Newcomers.Remove(player);
        (player.X, player.Y, player.Frame, player.Pad) = (x, y, Frame, Pad);
        // Nobody goes anywhere dead or stunned.
        player.CatchUp(player.currentState == Entity.State.Dead ? Entity.State.Alive : player.currentState);
        if (viewer.hasAccess(Access.Developer) && area.Cells.Count > 0 && !string.IsNullOrEmpty(Frame) && !area.hasCell(Frame))
        {
            string name = PlayerNames.Plain(player.Name);
            ChatLines.Add($"<color=#FF0000>{name} moved to cell '{Frame}' which is not defined in this map.</color>");
        }
        area.Receive(player);
        player.ApplyReplicatedAuraOpacity(auraOpacity);
        player.ApplyReplicatedMonTransform(monTransformBundle, monTransformLinkage, monTransformScale, monTransformButtonIcon,
            monTransformButtonApopID);
        player.AuraIcons.Replace(auraIcons);
    }
}
