using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Ui;

/// <summary>The appearance of a control in one state: a tint or a sprite.</summary>
[ForArchives]
public readonly record struct ControlStyle
{
    ControlStyle(Color color, Sprite? sprite) => (Color, Sprite) = (color, sprite);

    public Color Color { get; }
    public Sprite? Sprite { get; }

    public static implicit operator ControlStyle(Color color) => new(color, null);
    public static implicit operator ControlStyle(Sprite? sprite) => new(Color.White, sprite);
}
