using Everglow.Entities;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Settings;
using Everglow.World;

namespace Everglow.Start;

/// <summary>Applies settings to the scene that is running.</summary>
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
        ShowParticles(SettingsManager.Particles);
    }

    protected override void OnEnabled()
    {
        Hear(SettingsManager.ToggleFPSMonitorUpdated, ShowFrameRate);
        Hear(SettingsManager.ToggleDebugOutputLogUpdated, ShowConsole);
        Hear(SettingsManager.PostProcessAntiAliasUpdated, Smooth);
        Hear(SettingsManager.ParticlesUpdated, ShowParticles);
        Hear(SettingsManager.ShowPetUpdated, ShowOwnPet);
        Hear(SettingsManager.ShowOtherPetsUpdated, ShowOtherPets);
        Hear(SettingsManager.ShowOtherCloakUpdated, ShowOtherCloaks);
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

    static void Smooth(bool on) => HUDCanvas.instance?.SetAA(on ? BestSmoothing : 0);
    static void ShowParticles(bool show) => ParticleToggle.ShowParticles = show;

    static void ShowOtherCloaks(bool show)
    {
        Area.currentArea.OrNull()?.reloadEntities();
        Entity.myPlayerData.ReapplyOtherPlayerHidingOptions();
    }

    static void ShowOwnPet(bool show)
    {
        if (Entity.mainPlayer is { } player) RefreshPet(player);
    }

    static void ShowOtherPets(bool show)
    {
        foreach (var player in Entity.AllPlayers())
            if (!player.isMainPlayer) RefreshPet(player);
        Entity.myPlayerData.ReapplyOtherPlayerHidingOptions();
    }

    static void RefreshPet(Player player)
    {
        if (player is { avt: HumanoidAvatar figure, petGO: { } pet } && pet.IsAlive()) figure.ApplyPetVisibilitySetting(pet);
    }
}
