using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;

namespace Everglow.Ui;

/// <summary>Puts the game's objects into a new scene.</summary>
public sealed class SceneInitializer : Component
{
    public const string FirstScene = "Scenes/Everglow";

    /// <summary>What colours everybody's clothes, from the first who appears on.</summary>
    static readonly string[] Shaders = ["Compositor/ArmorColorMask", "Compositor/Sprite", "Sprites/6 Color Mask RT"];
    /// <summary>The light of the world, which a processor that draws leaves out.</summary>
    static readonly string[] Lights = ["Screen/BloomBright", "Screen/Blur", "Screen/Finish"];

    public static SceneObject? gameAssetsPrefab { get; private set; }

    protected override void OnStart()
    {
        // The first screen comes out of the dark; later ones out of what was there before.
        if (!Curtain.IsDrawn) Curtain.Draw(Curtain.Slow);
        AudioManager.Init();
        foreach (string shader in GlContext.Current is { IsSoftware: true } ? Shaders : [.. Shaders, .. Lights]) Shader.Prepare(shader);
        gameAssetsPrefab = Templates.Make("GameAssets");
        if (gameAssetsPrefab != null) gameAssetsPrefab.Name = "GameAssets";
    }

    /// <summary>Begins the whole scene anew at the end of this frame.</summary>
    public static void ResetGame()
    {
        Log.Info("RESET GAME NOW ====>");
        Scenes.Load(FirstScene);
    }
}
