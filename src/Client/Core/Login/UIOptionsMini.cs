using Everglow.Engine.Text;

namespace Everglow.Core;

/// <summary>The small menu of the login screen.</summary>
public sealed class UIOptionsMini : Component
{
    public TextLabel? cacheButtonText;
    UILogin? uiLog;

    protected override void OnCreated() => uiLog = Scenes.First<UILogin>();

    [Bindable]
    public void Button_ExitGame()
    {
        Log.Info("Pressed ExitGame");
        Host.Current.Quit();
    }

    [Bindable]
    public void Button_GameSettings()
    {
        Log.Info("Pressed GameSettings");
        uiLog.OrNull()?.OpenOptions();
    }

    [Bindable]
    public void Button_ClearCache()
    {
        Log.Info("Pressed ClearCache");
        string said = ClearCache.Clear() ? "Cache Cleared" : "Error Clearing";
        if (cacheButtonText != null) cacheButtonText.Text = said;
    }

    [Bindable] public void Close() => Object.Destroy();
}
