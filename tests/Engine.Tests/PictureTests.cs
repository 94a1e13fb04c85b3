using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

/// <summary>Real pictures, drawn without a display.</summary>
public sealed class PictureTests : IDisposable
{
    readonly Host host = new(new(HostMode.Offscreen, 200, 100));
    readonly Camera camera;
    readonly List<string> faults = [];
    byte[] picture = [];

    public PictureTests()
    {
        Log.Written += Hear;
        var it = new SceneObject("Main Camera") { Tag = "MainCamera" };
        it.Transform.Position = new(0, 0, -10);
        camera = it.Add<Camera>();
        camera.Size = 5;
    }

    void Hear(LogLine line)
    {
        if (line.Level >= LogLevel.Warning) faults.Add(line.Text);
    }

    public void Dispose() => Log.Written -= Hear;

    static Texture Plain(Color color, int side = 4)
    {
        var texture = new Texture(side, side, false);
        byte[] pixels = new byte[side * side * 4];
        uint packed = color.Packed;
        for (int i = 0; i < pixels.Length; i++) pixels[i] = (byte)(packed >> i % 4 * 8);
        texture.Write(new(0, 0, side, side), pixels);
        return texture;
    }

    static SpriteRenderer Square(Color color, Vector3 at, float side = 2, Transform? parent = null)
    {
        var renderer = new SceneObject("Square", parent).Add<SpriteRenderer>();
        renderer.Sprite = new(Plain(color), new(0, 0, 4, 4), new(0.5f), 4 / side);
        renderer.Transform.Position = at;
        return renderer;
    }

    void Draw(string? file = null)
    {
        host.RunFrame(0.02f);
        Assert.Equal("", string.Join("\n", faults));
        picture = new byte[Screen.Width * Screen.Height * 4];
        GlContext.Current!.Read(picture);
        if (file != null && Environment.GetEnvironmentVariable("PICTURES") is { } folder)
            File.WriteAllBytes(Path.Combine(folder, file), Texture.ToPng(picture, Screen.Width, Screen.Height));
    }

    string At(float x, float y)
    {
        var at = camera.WorldToScreen(new(x, y, 0));
        int i = ((int)at.Y * Screen.Width + (int)at.X) * 4;
        return $"{picture[i]:x2}{picture[i + 1]:x2}{picture[i + 2]:x2}";
    }

    [Fact]
    public void What_is_nearer_covers_what_is_farther_and_half_clear_colours_mix()
    {
        camera.Background = Color.Parse("#204060");
        Square(Color.Parse("#ff0000"), new(-2, 0, 1), 4);
        Square(Color.Parse("#00ff00"), new(0, 0, 0), 4).Transform.Angles = new(0, 0, 45);
        Square(Color.Parse("#ffffff"), new(4, 2, 0), 4).Color = new(0, 0, 1, 0.5f);
        Draw("layers.png");
        Assert.Equal(("204060", "ff0000", "00ff00", "1020b0"), (At(-8, 0), At(-3.5f, 1.5f), At(0, 2), At(5, 3)));
    }
}
