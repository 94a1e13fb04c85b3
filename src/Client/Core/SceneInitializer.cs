using Everglow.AudioFx;
using Everglow.Ui.Effects;

namespace Everglow.Core;

/// <summary>Puts the game's objects into a new scene.</summary>
public sealed class SceneInitializer : Component
{
    public const string FirstScene = "Scenes/Everglow";

    public static SceneObject? gameAssetsPrefab { get; private set; }

    protected override void OnStart()
    {
        // The first screen comes out of the dark; later ones out of what was there before.
        if (!Curtain.IsDrawn) Curtain.Draw(Curtain.Slow);
        AudioManager.Init();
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
