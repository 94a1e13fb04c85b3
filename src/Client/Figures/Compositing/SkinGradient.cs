/*
 * Turns one skin colour into four gradient keys and bakes them into a 32 by 8 texture that a
 * material reads as "_SkinGradient". Refresh compares the colour with the last one drawn; only
 * after a change does Draw run, which gets the keys from SetGradient and has createGradientTexture
 * write the pixels. The texture is made when it is first asked for, reused for later colours and
 * destroyed with the component. The colour helpers and CreateGradientTexture are static and share
 * none of this state.
 */
using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>A colour at a position of a gradient.</summary>
public readonly record struct GradientColorKey(Color Color, float Time);

/// <summary>Keeps a small texture with the gradient of a skin colour, from shade to light.</summary>
[RunOrder(100)]
public sealed class SkinGradient : Component
{
    const int Wide = 32, High = 8;

    Texture? steps;

    /// <summary>Always the same texture; a new colour is drawn into it in the next frame.</summary>
    public Texture skinGradientTexture => steps.OrNull() ?? (steps = new(Wide, High, false));

    [CodeOnly] public Material? material;
    public Color skinColor = Color.White;
    public float key01, key02 = 0.35f, key03 = 0.65f, key04 = 1;
    Color previousColor;
    /// <summary>
    /// Needed because previousColor starts with a default value that a real skin colour could
    /// equal; without the flag the first drawing could be skipped.
    /// </summary>
    bool isDrawn;

    protected override void OnStart()
    {
        if (material != null) Draw();
    }

    protected override void OnUpdate() => Refresh();

    /// <summary>Draws a new colour at once.</summary>
    public void Refresh()
    {
        // A texture that was destroyed counts as not drawn, since the property would replace it by
        // an empty one. A new material with an unchanged colour also returns here, so whoever
        // swaps the material sets the texture on it, as TextureCompositorOrtho does.
        if (material == null || isDrawn && steps.IsAlive() && Num.Near(skinColor, previousColor)) return;
        Draw();
        material.Set("_SkinGradient", skinGradientTexture);
    }

    protected override void OnDestroyed() => steps?.Destroy();

    void Draw()
    {
        (previousColor, isDrawn) = (skinColor, true);
        createGradientTexture(skinGradientTexture, SetGradient(skinColor, key01, key02, key03, key04));
    }

    static Color Shift(Color c, float r, float g, float b) => new(Num.Clamp01(c.R + r), Num.Clamp01(c.G + g), Num.Clamp01(c.B + b));

    /// <summary>More saturated and lighter.</summary>
    public static Color AdjustColor(Color color) => Adjust(color, 1.25f, 1.22f);
    /// <summary>The same for shaded areas.</summary>
    public static Color AdjustShadowColor(Color color) => Adjust(color, 1.015f, 1.15f);

    /// <summary>Keeps the hue, and multiplies saturation and brightness.</summary>
    static Color Adjust(Color c, float saturation, float value)
    {
        float most = MathF.Max(c.R, MathF.Max(c.G, c.B)), spread = most - MathF.Min(c.R, MathF.Min(c.G, c.B));
        float light = MathF.Min(most * value, 1);
        // Grey has no hue to keep, and going on would divide by zero. Black ends here too, before
        // the division by most.
        if (spread == 0) return new(light, light, light);
        // For (0.8, 0.6, 0.4) with 1.25 and 1.22, light is 0.976, saturation rises from 0.5 to
        // 0.625 and depth is 1.525, which gives about (0.976, 0.671, 0.366).
        float depth = light * MathF.Min(spread / most * saturation, 1) / spread;
        return new(light - (most - c.R) * depth, light - (most - c.G) * depth, light - (most - c.B) * depth);
    }

    /// <summary>The gradient of a skin colour. Its positions are fixed, whatever the four numbers say.</summary>
    public static GradientColorKey[] SetGradient(Color baseColor, float key01, float key02, float key03, float key04)
    {
        // Left unclamped until Shift has added its offset. For white, green is 1.02352 here, and
        // the darkest key gets 0.63137.
        var middle = new Color(baseColor.R - 0.03137f, baseColor.G + 0.02352f, baseColor.B + 0.01176f);
        return
        [
            new(Shift(middle, -0.39215f, -0.39215f, -0.39215f), 0), new(Shift(middle, -0.11372f, -0.19607f, -0.19607f), 0.11f),
            new(Shift(middle, 0, 0, 0), 0.39f), new(Shift(middle, 0.39215f, 0.39215f, 0.39215f), 1),
        ];
    }

    /// <summary>
    /// The caller owns the new texture; no reference to it is kept here.
    /// </summary>
    public static Texture CreateGradientTexture(GradientColorKey[] gradient, int width, int height)
    {
        var made = new Texture(width, height, false);
        createGradientTexture(made, gradient);
        return made;
    }

    static void createGradientTexture(Texture texture, GradientColorKey[] gradient)
    {
        byte[] pixels = new byte[texture.Width * texture.Height * 4];
        for (int x = 0; x < texture.Width; x++)
        {
            // Runs from 0 in the first column to exactly 1 in the last; a width of 1 would
            // otherwise divide zero by zero.
            float at = texture.Width == 1 ? 0 : x / (texture.Width - 1f);
            // Needs at least two keys in ascending order, the last at 1. Column 0 finds key 0 and
            // is raised to 1, so that a key before it exists. Column 5 of 32 lies at 0.161,
            // between the keys at 0.11 and 0.39.
            int next = Math.Max(1, Array.FindIndex(gradient, key => key.Time >= at));
            var (before, after) = (gradient[next - 1], gradient[next]);
            var color = Color.Lerp(before.Color, after.Color, Num.Share(before.Time, after.Time, at));
            for (int y = 0; y < texture.Height; y++)
            {
                int to = (y * texture.Width + x) * 4;
                (pixels[to], pixels[to + 1], pixels[to + 2], pixels[to + 3]) = (Byte(color.R), Byte(color.G), Byte(color.B), 255);
            }
        }
        texture.Write(new(0, 0, texture.Width, texture.Height), pixels);

        static byte Byte(float part) => (byte)Num.Round(part * 255);
    }
}
