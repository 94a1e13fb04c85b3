using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Settings;

namespace Everglow.Ui;

/// <summary>Creates the game's objects in a new scene.</summary>
public sealed class SceneInitializer : Component
{
    public const string FirstScene = "Scenes/Everglow";

    /// <summary>Needed to colour clothes as soon as the first player appears.</summary>
    static readonly string[] Shaders = ["Compositor/ArmorColorMask", "Compositor/Sprite", "Sprites/6 Color Mask RT"];
    /// <summary>Draw lights and screen effects.</summary>
    static readonly string[] Lights = ["Screen/FakeLights", "Screen/BloomBright", "Screen/Blur", "Screen/Finish"];

    public static SceneObject? gameAssetsPrefab { get; private set; }

    protected override void OnStart()
    {
        // Later screens fade from the one before. Ahead of the first the window is dark already, so it fades in at once.
        if (!Curtain.IsDrawn) Curtain.Draw(Curtain.Slow / 2, blends: true);
        AudioManager.Init();
        Run(PrepareShaders());
        gameAssetsPrefab = Templates.Make("GameAssets");
        if (gameAssetsPrefab != null) gameAssetsPrefab.Name = "GameAssets";
    }

    /// <summary>Only the world needs them, so they wait until the first screen is there.</summary>
    static IEnumerator<Wait> PrepareShaders()
    {
        yield return Wait.Until(static () => !Curtain.IsDrawn);
        foreach (string shader in SettingsManager.CanDrawEffects ? [.. Shaders, .. Lights] : Shaders)
        {
            Shader.Prepare(shader);
            yield return Wait.NextFrame;
        }
    }

    /// <summary>Restarts the whole scene at the end of this frame.</summary>
    public static void ResetGame()
    {
        Log.Info("RESET GAME NOW ====>");
        Scenes.Load(FirstScene);
    }
}
