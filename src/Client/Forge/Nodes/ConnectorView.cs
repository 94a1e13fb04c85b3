/*
 * Fills a view from a plug: shape and colour follow from its type through SpriteFor and ColorFor,
 * but a HandleColor of the plug goes first. Show also hands the plug to the socket handle, which
 * takes the pointer for it. As a view can be given other plugs later, Show has to set afresh
 * whatever depends on the plug.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Shows a plug. Its shape and colour tell what it is for.</summary>
public sealed class ConnectorView : RowView
{
    const float Gap = 8;

    [Required] public TextLabel label = null!;
    [Required] public Image shape = null!;
    [Required] public SocketHandle socket = null!;
    /// <summary>The name of the number that is plugged in.</summary>
    public TextLabel? source;

    public override void Show(NodeComponent row)
    {
        var plug = socket.Socket = (Socket)row;
        shape.Sprite = SpriteFor(plug.Type);
        shape.Color = plug.HandleColor ?? ColorFor(plug.Type);
        label.Text = plug.Label;
        // Without a source label, the label keeps the alignment and room of its template.
        if (source == null) return;
        bool isNumber = plug.Type == NodeComponentType.Helper;
        label.Align = isNumber ? Align.Left : Align.Right;
        source.Text = isNumber ? SocketFit.LinkedNode(plug)?.Name ?? "" : "";
        source.Color = ColorFor(plug.Type);
        // The label ends where the source name begins: a name 50 wide takes 58 from it, no name
        // takes nothing.
        float room = source.Text == "" ? 0 : source.Measure().X + Gap;
        label.Rect.OffsetMax = source.Rect.OffsetMax - new Vector2(room, 0);
    }

    /// <summary>
    /// Types without a shape of their own get the circle; Helper is one of them, so only its colour
    /// sets it apart from plain flow.
    /// </summary>
    public static Sprite? SpriteFor(NodeComponentType type)
    {
        var theme = SkillForgeTheme.Instance;
        return type switch
        {
            NodeComponentType.Conditional => theme.spSocketDiamond,
            NodeComponentType.Activator => theme.spSocketRoundSquare,
            NodeComponentType.BranchOutput => theme.spSocketTriangle,
            NodeComponentType.Pool => theme.spSocketRingDot,
            _ => theme.spSocketCircle,
        };
    }

    public static Color ColorFor(NodeComponentType type)
    {
        var theme = SkillForgeTheme.Instance;
        return type switch
        {
            NodeComponentType.Helper => theme.socketNumber,
            NodeComponentType.Conditional => theme.socketCondition,
            NodeComponentType.Activator => theme.socketActivator,
            NodeComponentType.BranchOutput => theme.socketOnImpact,
            NodeComponentType.Pool => theme.socketMany,
            _ => theme.socketFlow,
        };
    }
}
