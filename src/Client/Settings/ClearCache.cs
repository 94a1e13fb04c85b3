using Everglow.Assets;

namespace Everglow.Settings;

/// <summary>Empties the cache of downloaded archives.</summary>
public sealed class ClearCache : Component
{
    public bool EditorClearOnStart;
    public bool autoClearOnStart;

    protected override void OnStart()
    {
        if (autoClearOnStart) Log.Info("Cleaning Cache Result: " + Clear());
    }

    /// <returns>Whether everything on the disk is gone.</returns>
    public static bool Clear()
    {
        AssetBundleManager.ForgetAll();
        bool isCleared = Archives.ClearCache();
        SettingsManager.ResetKnownMaps();
        return isCleared;
    }
}
