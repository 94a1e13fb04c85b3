using Everglow.Editing;
using Everglow.Engine.Platform;
using Everglow.Settings;

namespace Everglow.Films;

// The panels behind the two signs at the upper edge: options, and tools that are rarely needed.
public sealed partial class Dialogger_EditorManager
{
    [Required] public SceneObject options = null!, rellsTools = null!;
    /// <summary>Marks of the whole film.</summary>
    [Required] public SettingPair invisibox = null!, musicOverride = null!;

    void PrepareOptions()
    {
        foreach (var (pair, word) in (ReadOnlySpan<(SettingPair, string)>)[(invisibox, "Invisibox"), (musicOverride, "OverrideMapMusic")])
        {
            Refreshed.Add(() => pair.Value = HasMark(word));
            pair.Changed.Add(isOn => SetMark(word, isOn));
        }
    }

    [Bindable] public void Button_ShowOptions() => (options.IsActive, rellsTools.IsActive) = (!options.IsActive, false);
    [Bindable] public void Button_ShowRellsTools() => (options.IsActive, rellsTools.IsActive) = (false, !rellsTools.IsActive);

    /// <summary>Shows a stage that the page has left black.</summary>
    [Bindable] public void ClearFader() => player.fader.Cut(false);

    [Bindable]
    public void CopyToClipboard()
    {
        Settle();
        Desktop.Clipboard = dData.Write();
        Tell("copied");
    }

    [Bindable] public void ClearCache() => Tell(Everglow.Settings.ClearCache.Clear() ? "Cache Cleared" : "Could not clear cache");

    /// <summary>Shows which monsters there are, with their numbers.</summary>
    [Bindable]
    public void OpenNPCDatabase()
    {
        if (Store.GetText("AdminWebSiteURL") is { Length: > 0 } site) Desktop.Open(site + "Everglow/Monsters");
        else Warn("The options do not name the admin web site yet.");
    }
}
