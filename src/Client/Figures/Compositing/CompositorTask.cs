using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>One region of a texture to draw: its position, counted from the lower left, and its source.</summary>
public class CompositorTask
{
    public Rect Rect;
    public Texture? TextureD;
    /// <summary>The mask that says which colour goes where.</summary>
    public Texture? TextureCM;

    public CompositorTask() { }
    public CompositorTask(Rect rect, Texture? texture, Texture? mask = null) => (Rect, TextureD, TextureCM) = (rect, texture, mask);

    /// <summary>Whether its textures can be drawn without waiting for them.</summary>
    public bool IsReady => (TextureD?.PrepareWhole() != false) & (TextureCM?.PrepareWhole() != false);
}

/// <summary>Copies a region of an atlas.</summary>
public sealed class CompositorTaskSprite(Rect rect, Texture texture) : CompositorTask(rect, texture);

/// <summary>Skin in two colours.</summary>
public sealed class CompositorTaskSkin(Rect rect, Texture texture, Color colorA, Color colorB) : CompositorTask(rect, texture)
{
    public Color ColorA = colorA, ColorB = colorB;
}

/// <summary>Several textures, each tinted, one over the other.</summary>
public sealed class CompositorTaskColorTint(List<Rect> rects, List<Texture> textures, List<Color> colors)
    : CompositorTask(rects[0], textures[0])
{
    public List<Rect> Rectangles = rects;
    public List<Texture> Textures = textures;
    public List<Color> Colors = colors;
}

/// <summary>A texture cut out by a mask.</summary>
public sealed class CompositorTaskDiffuse(Rect rect, Texture mask, Texture texture) : CompositorTask(rect, texture, mask);

/// <summary>A texture whose mask says which of three colours goes where.</summary>
public sealed class CompositorTaskColorMask(Rect rect, Texture mask, Texture texture, EntityArmorColor colors)
    : CompositorTask(rect, texture, mask)
{
    public Color ColorR = colors.Skin, ColorG = colors.Hair, ColorB = colors.Eyes;
}

/// <summary>The same, with a third texture that keeps its own colours.</summary>
public sealed class CompositorTaskPartialColorMask(Rect rect, Texture mask, Texture texture, Texture colored, EntityArmorColor colors)
    : CompositorTask(rect, texture, mask)
{
    public Texture TextureC = colored;
    public Color ColorR = colors.Skin, ColorG = colors.Hair, ColorB = colors.Eyes;
}

/// <summary>A region of an atlas in the six colours of a character.</summary>
public sealed class CompositorTaskArmorColorMask(Rect rect, Texture mask, Texture texture, EntityArmorColor colors)
    : CompositorTask(rect, texture, mask)
{
    public Color ColorSkin = colors.Skin, ColorHair = colors.Hair, ColorEyes = colors.Eyes, ColorBase = colors.Base,
        ColorTrim = colors.Trim, ColorAccessory = colors.Accessory;
}
