using Everglow.AudioFx;

namespace Everglow.Core;

/// <summary>Puts the game's objects into a new scene.</summary>
public sealed class SceneInitializer : Component
{
    public const string FirstScene = "Scenes/Everglow";

    public static SceneObject? gameAssetsPrefab { get; private set; }

    protected override void OnStart()
    {
        AudioManager.Init();
        gameAssetsPrefab = Library.Load<Template>("GameAssets")?.Instantiate();
        if (gameAssetsPrefab != null) gameAssetsPrefab.Name = "GameAssets";
    }

    /// <summary>Begins the whole scene anew at the end of this frame.</summary>
    public static void ResetGame()
    {
        Log.Info("RESET GAME NOW ====>");
        Scenes.Load(FirstScene);
    }
}
