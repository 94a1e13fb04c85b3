using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.World;

namespace Everglow.Client.Tests.World;

/// <summary>The lights and screen effects of rooms, in real pictures.</summary>
public sealed class LightTests : IDisposable
{
    readonly Host host = new(new(HostMode.Offscreen, 200, 100));
    readonly string folder = Directory.CreateTempSubdirectory("everglow-rooms-").FullName;
    readonly Func<float> asked = PostProcessingEffectsManager.PlayerBloomIntensity;
    readonly List<string> warnings = [];
    readonly Camera camera;

    public LightTests()
    {
        Library.MountGame();
        Log.ToConsole = false;
        Log.Written.Add(Note);
        camera = new SceneObject("Main Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.Size, camera.Background, camera.PostEffects) = (5, Color.Parse("#404040"), true);
        Templates.Make("Prefab/Shine");
    }

    void Note(LogLine line)
    {
        if (line.Level >= LogLevel.Warning) warnings.Add(line.Text);
    }

    public void Dispose()
    {
        Log.Written.Remove(Note);
        PostProcessingEffectsManager.PlayerBloomIntensity = asked;
        Library.Unmount(folder);
        Directory.Delete(folder, true);
    }

    static FakeLightProbe Light(float x, Action<FakeLightProbe>? change = null)
    {
        var it = new SceneObject("Light") { IsActive = false };
        it.Transform.Position = new(x, 0, 0);
        var light = it.Add<FakeLightProbe>();
        (light.intensity, light.radius, light.falloff) = (0.5f, new(1), 0);
        change?.Invoke(light);
        it.IsActive = true;
        return light;
    }

    /// <summary>How bright the picture is at a place, from 0 to 16.</summary>
    int At(float x, float y = 0)
    {
        host.RunFrame(0.02f);
        byte[] picture = new byte[Screen.Width * Screen.Height * 4];
        GlContext.Current!.Read(picture);
        var at = camera.WorldToScreen(new(x, y, 0));
        return (picture[((int)at.Y * Screen.Width + (int)at.X) * 4] + 8) / 16;
    }

    [Fact]
    public void Lights_brighten_or_darken_the_world_as_long_as_it_has_effects()
    {
        Light(-5, static light => (light.radius, light.rotation, light.Transform.Angles) = (new(3, 0.5f), 50, new(0, 0, 40)));
        Light(5, static light => (light.blendMode, light.color) = (FakeLightProbe.BlendMode.Multiply, Color.Black));
        Assert.Equal((4, 12, 4, 2), (At(0), At(-5, 2), At(-3), At(5)));
        FakeLightProbesManager.Instance!.SetSuppressed(true);
        Assert.Equal(4, At(-5));
        FakeLightProbesManager.Instance.SetSuppressed(false);
        Assert.Equal(12, At(-5));
        camera.IsCovered = true;
        Assert.Equal(4, At(-5));
        (camera.IsCovered, camera.Mask) = (false, Layers.Mask("Compositor"));
        Assert.Equal(4, At(-5));
        (camera.Mask, camera.PostEffects) = (uint.MaxValue, false);
        Assert.Equal(4, At(-5));
    }

    [Fact]
    public void Of_too_many_lights_the_last_waits_until_another_goes_out()
    {
        var first = Light(-8);
        for (int i = 1; i < 16; i++) Light(-8 + i);
        Light(9);
        Assert.Equal(4, At(9));
        Assert.Contains("more than 16", Assert.Single(warnings));
        first.Object.IsActive = false;
        Assert.Equal((12, 4), (At(9), At(-8.9f)));
    }

    static string Effect(string kind, string parameter, string value, string more = "") =>
        $"<PostProcessingEffectData Kind='{kind}' {more}><Parameters><PostParameter Name='{parameter}' {value}/></Parameters>"
        + "</PostProcessingEffectData>";

    /// <summary>A room with these effects; the first one stands in the third line of its file.</summary>
    SceneObject Room(string name, params string[] effects)
    {
        string all = string.Join('\n', effects);
        File.WriteAllText(Path.Combine(folder, name + ".xml"),
            $"<Object>\n<PostProcessingEffectApplier><effects>\n{all}\n</effects></PostProcessingEffectApplier></Object>");
        Library.Unmount(folder);
        Library.Mount(folder);
        return Templates.Make(name)!;
    }

    static (bool Vignette, float Bloom) Shown
    {
        get
        {
            var profile = Scenes.First<PostVolume>()!.Profile!;
            var bloom = profile.Find(PostEffectKind.Bloom)!;
            float strength = bloom.IsOn ? bloom.Number(PostParameterName.Intensity, -1) : 0;
            return (profile.Find(PostEffectKind.Vignette) is { IsOn: true }, strength);
        }
    }

    [Fact]
    public void The_room_entered_last_decides_and_the_player_sets_the_most_bloom()
    {
        PostProcessingEffectsManager.PlayerBloomIntensity = static () => 0.2f;
        var dark = Room("Dark", Effect("Vignette", "Intensity", "Number='0.4'", "disableDuringCutscenes='true'"),
            Effect("Bloom", "Intensity", "Number='3'"));
        Assert.Equal((true, 0.2f), Shown);
        var plain = Room("Plain", Effect("Bloom", "Intensity", "Number='0.1'"));
        Assert.Equal((false, 0.1f), Shown);
        plain.IsActive = false;
        Assert.Equal((true, 0.2f), Shown);
        PostProcessingEffectsManager.PlayerBloomIntensity = static () => 0;
        dark.IsActive = false;
        Assert.Equal((false, 0), Shown);
    }

    [Fact]
    public void A_film_leaves_some_effects_out_and_keeps_the_bloom_that_the_player_has_set()
    {
        var manager = PostProcessingEffectsManager.Instance!;
        void Choose(float bloom)
        {
            PostProcessingEffectsManager.PlayerBloomIntensity = () => bloom;
            manager.ApplyPlayerBloom();
        }
        Choose(0.2f);
        Room("Dim", Effect("Vignette", "Intensity", "Number='0.4'", "disableDuringCutscenes='true'"),
            Effect("Bloom", "Intensity", "Number='0.1'", "disableDuringCutscenes='true'"));
        Assert.Equal((true, 0.1f), Shown);
        Choose(0.3f);
        manager.SetCutsceneActive(true);
        Assert.Equal((false, 0), Shown);
        manager.SetCutsceneActive(false);
        Assert.Equal((true, 0.3f), Shown);
        Choose(0);
        manager.SetCutsceneActive(true);
        manager.SetCutsceneActive(false);
        Assert.Equal((true, 0), Shown);
        // What the room around it leaves out, a room inside does not show either.
        Room("Inner", Effect("Vignette", "Intensity", "Number='0.2'"));
        manager.SetCutsceneActive(true);
        Assert.False(Shown.Vignette);
        manager.SetCutsceneActive(false);
        Assert.True(Shown.Vignette);
    }

    [Fact]
    public void Tools_change_the_effects_until_the_next_room()
    {
        PostProcessingEffectsManager.PlayerBloomIntensity = static () => 0.2f;
        var manager = PostProcessingEffectsManager.Instance!;
        var strong = new PostEffect { Kind = PostEffectKind.Bloom };
        strong.Get(PostParameterName.Intensity).Number = 3;
        Assert.Same(manager.ApplyEffect(strong), manager.ModifyEffect(strong));
        manager.ModifyEffect(new() { Kind = PostEffectKind.Vignette });
        Assert.Equal((true, 0.2f), Shown);
        manager.ResetEffect(PostEffectKind.Vignette);
        Assert.Equal((false, 0.2f), Shown);
        manager.ApplyEffect(new() { Kind = PostEffectKind.Vignette });
        Room("Next");
        Assert.Equal((false, 0.2f), Shown);
    }

    [Fact]
    public void Effects_that_cannot_be_read_change_nothing_and_are_reported()
    {
        int plain = At(0);
        Room("Broken", Effect("Vignete", "Intensity", "Number='1'"), Effect("ColorAdjustments", "ColorFilter", "Color='blak'"),
            Effect("ColorAdjustments", "Exposure", "Number='-5'"));
        Assert.Equal(plain, At(0));
        var faults = ContentCheck.Run(folder);
        Assert.Equal(["Broken.xml(3)", "Broken.xml(4)", "Broken.xml(5)"], faults.Select(static fault => fault.Split(':')[0]));
    }
}
