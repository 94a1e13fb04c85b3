using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>
/// The area inside or outside of which renderers with a <see cref="Renderer.Mask"/> are drawn; in a sorting group only for those in it.
/// </summary>
[ForArchives]
public sealed class SpriteMask : Component
{
    public Sprite? Sprite { get; set; }

    internal DrawQueue? Queue { get; set; }

    private protected override void Switched() => DrawList.Changed(this);

    internal void Draw(Painter painter)
    {
        if (Sprite == null || !IsOn || !Object.IsDrawn) return;
        painter.Use(null);
        painter.Quad(Transform.World, Sprite.Local, Sprite.Texture, Sprite.Uv, Color.White);
    }
}
