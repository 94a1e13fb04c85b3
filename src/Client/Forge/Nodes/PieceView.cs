/*
 * Places and labels the frame of one plugged piece, and lets its button unplug that piece. The
 * button is wired once and reads the fields at the click, so a frame can be given another piece
 * just by calling Show again.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Shows the frame of a piece, behind its rows.</summary>
public sealed class PieceView : Component
{
    [Required] public TextLabel label = null!;
    [Required] public Button remove = null!;
    [Required] public UiRect ground = null!;
    /// <summary>The round corners of the last one.</summary>
    [Required] public SceneObject foot = null!;

    Node node = null!;
    Piece piece = null!;

    protected override void OnCreated() => remove.Clicked.Add(() => node.Unplug(piece));

    public void Show(Node node, Piece piece, bool isLast)
    {
        (this.node, this.piece) = (node, piece);
        var rect = (UiRect)Transform;
        (rect.Place, rect.SizeDelta) = (new(0, -piece.Top), new(0, piece.Height));
        label.Text = piece.Name;
        foot.IsActive = isLast;
        // The last frame's ground stops one corner radius above the bottom, where foot is shown.
        ground.OffsetMin = new(0, isLast ? SkillForgeTheme.Instance.nodeRadius : 0);
    }
}
