using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>An arrow at an exit, in gold or in silver.</summary>
[ForArchives]
public sealed class MapArrow : Component
{
    public enum ArrowColor { Gold, Silver }
    public enum ArrowDirection { Up, Down, Left, Right, TopLeft, TopRight, BottomLeft, BottomRight }

    public ArrowColor Color;
    public ArrowDirection Direction;
    public bool OverrideFlip, FlipHorizontal;
    public Sprite? GoldUp, GoldDown, GoldTopLeft, GoldRight, GoldBottomRight, SilverUp, SilverDown, SilverTopLeft, SilverRight,
        SilverBottomRight;
    public SpriteRenderer? spriteRenderer;

    protected override void OnEnabled() => Apply();

    /// <summary>Shows the sprite for its direction; half of them are mirrored.</summary>
    public void Apply()
    {
        if ((spriteRenderer ??= Object.Get<SpriteRenderer>()) is not { } picture) return;
        var (gold, silver, flip) = Direction switch
        {
            ArrowDirection.Up => (GoldUp, SilverUp, false),
            ArrowDirection.Down => (GoldDown, SilverDown, true),
            ArrowDirection.Left => (GoldRight, SilverRight, false),
            ArrowDirection.Right => (GoldRight, SilverRight, true),
            ArrowDirection.TopLeft => (GoldTopLeft, SilverTopLeft, false),
            ArrowDirection.TopRight => (GoldTopLeft, SilverTopLeft, true),
            ArrowDirection.BottomLeft => (GoldBottomRight, SilverBottomRight, true),
            ArrowDirection.BottomRight => (GoldBottomRight, SilverBottomRight, false),
            _ => (null, null, false),
        };
        if ((Color == ArrowColor.Gold ? gold : silver) is { } sprite) picture.Sprite = sprite;
        picture.FlipX = OverrideFlip ? FlipHorizontal : flip;
    }
}
