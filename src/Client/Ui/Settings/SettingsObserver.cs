using Everglow.DevTools;

namespace Everglow.Ui.Settings;

/// <summary>Carries choices into the scene that is running.</summary>
public sealed class SettingsObserver : Component
{
    const int BestSmoothing = 3;

    FrameRateCounter? afps;
    SceneObject? debugConsoleGO;

    protected override void OnStart()
    {
        afps = Scenes.First<FrameRateCounter>(true);
        debugConsoleGO = Scenes.First<LogConsole>(true)?.Object;
        ShowFrameRate(SettingsManager.FPSMonitor);
        ShowConsole(SettingsManager.DebugOutputLog);
    }

    protected override void OnEnabled()
    {
        SettingsManager.ToggleFPSMonitorUpdated += ShowFrameRate;
        SettingsManager.ToggleDebugOutputLogUpdated += ShowConsole;
        SettingsManager.PostProcessAntiAliasUpdated += Smooth;
    }

    protected override void OnDisabled()
    {
        SettingsManager.ToggleFPSMonitorUpdated -= ShowFrameRate;
        SettingsManager.ToggleDebugOutputLogUpdated -= ShowConsole;
        SettingsManager.PostProcessAntiAliasUpdated -= Smooth;
    }

    void ShowFrameRate(bool show)
    {
        if (!afps.IsAlive()) return;
        afps.Object.IsActive = show;
        if (show) afps.Enabled = true;
    }

    void ShowConsole(bool show)
    {
        if (debugConsoleGO.IsAlive()) debugConsoleGO.IsActive = show;
    }

    void Smooth(bool on) => HUDCanvas.instance?.SetAA(on ? BestSmoothing : 0);
}
