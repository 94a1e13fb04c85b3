using System.Numerics;
using Everglow.Engine.Core;
using Silk.NET.OpenGL;
using Name = Everglow.Engine.Graphics.PostParameterName;

namespace Everglow.Engine.Graphics;

/// <summary>Draws the post effects over a finished image.</summary>
static class PostDrawing
{
    const int Steps = 4;
    static readonly Material Bright = new() { Shader = "Screen/BloomBright", Blend = Blend.Replace };
    static readonly Material Shrink = new() { Shader = "Screen/Blur", Blend = Blend.Replace };
    static readonly Material Grow = new() { Shader = "Screen/Blur", Blend = Blend.Add };
    static readonly Material Finish = new() { Shader = "Screen/Finish" };
    static readonly Material Plain = new();
    static readonly Texture?[] Glow = new Texture?[Steps];

    public static bool IsNeeded => PostVolume.Current is { Weight: > 0 } volume
        && (Find(volume, PostEffectKind.Bloom) != null || Find(volume, PostEffectKind.Vignette) != null
            || Find(volume, PostEffectKind.ColorAdjustments) != null);

    static PostEffect? Find(PostVolume volume, PostEffectKind kind) => volume.Profile?.Find(kind) is { IsOn: true } effect ? effect : null;

    /// <summary>Draws a texture over an area of another one, in pixels.</summary>
    public static void Copy(Painter painter, Texture from, uint framebuffer, int width, int height, Rect into) =>
        Fill(painter, from, framebuffer, width, height, Plain, uint.MaxValue, into);

    static void Fill(Painter painter, Texture from, uint framebuffer, int width, int height, Material material, uint tint) =>
        Fill(painter, from, framebuffer, width, height, material, tint, new(0, 0, width, height));

    static void Fill(Painter painter, Texture from, uint framebuffer, int width, int height, Material material, uint tint, Rect into)
    {
        painter.Begin(framebuffer, width, height, new(2f / width, 0, 0, 2f / height, -1, -1));
        painter.Use(material);
        painter.Quad(Matrix3x2.Identity, into, from, new(0, 0, 1, 1), tint);
        painter.End();
    }

    public static void Draw(Painter painter, GL gl, Texture picture, uint framebuffer, int width, int height)
    {
        var volume = PostVolume.Current!;
        float glow = 0;
        if (Find(volume, PostEffectKind.Bloom) is { } bloom)
        {
            glow = bloom.Number(Name.Intensity, 0) * volume.Weight;
            Finish.Set("_BloomTint", bloom.Vector(Name.Tint, Vector4.One));
            float threshold = bloom.Number(Name.Threshold, 0.9f), scatter = bloom.Number(Name.Scatter, 0.7f);
            if (glow > 0) Finish.Set("_BloomTex", DrawGlow(painter, gl, picture, threshold, scatter));
        }
        Finish.Set("_Bloom", glow);
        var colors = Find(volume, PostEffectKind.ColorAdjustments);
        Finish.Set("_Exposure", (colors?.Number(Name.PostExposure, 0) ?? 0) * volume.Weight);
        Finish.Set("_Contrast", (colors?.Number(Name.Contrast, 0) ?? 0) * volume.Weight);
        Finish.Set("_Saturation", (colors?.Number(Name.Saturation, 0) ?? 0) * volume.Weight);
        Finish.Set("_HueShift", (colors?.Number(Name.HueShift, 0) ?? 0) * volume.Weight);
        Finish.Set("_ColorFilter", Vector4.Lerp(Vector4.One, colors?.Vector(Name.ColorFilter, Vector4.One) ?? Vector4.One, volume.Weight));
        var vignette = Find(volume, PostEffectKind.Vignette);
        Finish.Set("_Vignette", (vignette?.Number(Name.Intensity, 0) ?? 0) * volume.Weight);
        Finish.Set("_VignetteSoftness", vignette?.Number(Name.Smoothness, 0.2f) ?? 0.2f);
        Finish.Set("_VignetteColor", vignette?.Vector(Name.Color, new(0, 0, 0, 1)) ?? default);
        Finish.Set("_VignetteCenter", vignette?.Vector(Name.Center, new(0.5f, 0.5f, 0, 0)) ?? default);
        Fill(painter, picture, framebuffer, width, height, Finish, uint.MaxValue);
    }

    // Smaller and smaller copies are added up again, which gives a wide glow at little cost.
    static Texture DrawGlow(Painter painter, GL gl, Texture picture, float threshold, float scatter)
    {
        Bright.Set("_Threshold", threshold);
        var from = picture;
        for (int i = 0; i < Steps; i++)
        {
            var into = Glow[i] = Pictures.Fit(Glow[i], Math.Max(from.Width / 2, 1), Math.Max(from.Height / 2, 1), false);
            Fill(painter, from, into.Framebuffer(gl), into.Width, into.Height, i == 0 ? Bright : Shrink, uint.MaxValue);
            from = into;
        }
        uint share = (uint)(Math.Clamp(scatter, 0, 1) * 255) * 0x01010101;
        for (int i = Steps - 2; i >= 0; i--)
            Fill(painter, Glow[i + 1]!, Glow[i]!.Framebuffer(gl), Glow[i]!.Width, Glow[i]!.Height, Grow, share);
        return Glow[0]!;
    }
}
