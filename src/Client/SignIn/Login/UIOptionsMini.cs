using Everglow.Engine.Text;
using Everglow.Settings;

namespace Everglow.SignIn;

/// <summary>The small options menu of the screens before the game.</summary>
public sealed class UIOptionsMini : Component
{
    public TextLabel? cacheButtonText;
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
        if (Scenes.First<CharacterSelect>() is { } selection) selection.OpenOptions();
        else Scenes.First<UILogin>()?.OpenOptions();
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
