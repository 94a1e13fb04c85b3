using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Ui.Settings;

namespace Everglow.Hud;

/// <summary>The root of everything that lies over the world.</summary>
public sealed partial class HUDCanvas : Component
{
    static HUDCanvas? current;

    /// <summary>What makes way for stories and talks.</summary>
    public SceneObject[] HideableObjects = [];
    /// <summary>Those that were there before; others stay hidden for their own reasons.</summary>
    readonly List<SceneObject> steppedAside = [];
    string? shape;

    /// <summary>The one in the game, or null outside of it.</summary>
    public static HUDCanvas? instance => current.OrNull();

    protected override void OnStart()
    {
        current = this;
        ChangeHUDScale(SettingsManager.HudScale);
        ChangeWinScale(SettingsManager.WindowScale);
        SetAA(SettingsManager.AntiAliasing);
        SetHDR(SettingsManager.UseHDR);
        SetPostProcessing(SettingsManager.UsePostProcessing);
        SettingsManager.FpsLimitAction(SettingsManager.FpsLimit);
    }

    /// <summary>Smooths the edges of the world, from 0 to 3. Without a graphics card that would cost half of the frames, so it stays off.</summary>
    public void SetAA(int level)
    {
        if (Camera.Main is { } world) world.Smoothing = GlContext.Current is { IsSoftware: true } ? 0 : level;
    }

    /// <summary>Keeps colours brighter than white, for lights that shine.</summary>
    public void SetHDR(bool enabled)
    {
        if (Camera.Main is { } world) world.HalfFloat = enabled;
        if (HUDManager.instance?.UICamera is { } ui) ui.HalfFloat = enabled;
    }

    public void SetPostProcessing(bool enabled)
    {
        if (Camera.Main is { } world) world.PostEffects = enabled;
    }

    /// <summary>Sets how large the HUD is, from 0 to 1.</summary>
    public void ChangeHUDScale(float hs)
    {
        if (Object.Get<CanvasScaler>() is { } scaler) scaler.Reference = scaler.Reference with { Y = 1080 - (hs - 0.5f) * 600 };
    }

    /// <summary>Sets how large windows are, from 0 to 1.</summary>
    public void ChangeWinScale(float hs)
    {
        if (Landmarks.WindowList?.Get<CanvasScaler>() is { } scaler) scaler.Reference = scaler.Reference with { Y = WindowHeight(hs) };
    }

    /// <summary>The height of the screen as windows count it.</summary>
    public static float WindowHeight(float hs) => 1250 - (hs * 0.5f - 0.5f) * 1250;

    /// <summary>Closes everything in the window list.</summary>
    /// <param name="keepApop">Leaves an open dialog popup and its panels.</param>
    public static void CloseAllWindows(bool keepApop)
    {
        if (Landmarks.WindowArea is not { } area) return;
        foreach (var child in area.Transform.Children)
        {
            var it = child.Object;
            bool isPopup = it.Get<Apop>() != null || it.Name.StartsWith("WindowBand", StringComparison.Ordinal);
            if (it.Tag != "WindowSpawnMarker" && !(keepApop && isPopup)) it.Destroy();
        }
        ShowGameAgain();
    }

    /// <summary>Takes the dialog popup away.</summary>
    public static void CloseAllApopWindows()
    {
        Scenes.Find("ApopScreen(Clone)")?.Destroy();
        if (Landmarks.WindowBand is { } band) Core.Util.Util.DestroyChildren(band.Transform);
        ShowGameAgain();
    }

    public static void HideUIObjects()
    {
        if (instance is not { } hud) return;
        foreach (var part in hud.HideableObjects)
        {
            if (!part.IsAlive() || !part.IsActive) continue;
            part.IsActive = false;
            hud.steppedAside.Add(part);
        }
        SetSkillSlotsVisible(false);
        if (hud.Object.Get<Canvas>() is { } canvas) canvas.Distance = -5;
    }

    public static void ShowUIObjects()
    {
        if (instance is not { } hud) return;
        foreach (var part in hud.steppedAside)
            if (part.IsAlive()) part.IsActive = true;
        hud.steppedAside.Clear();
        SetSkillSlotsVisible(true);
        UINamePlateParent.ShowNamePlate(true);
        if (hud.Object.Get<Canvas>() is { } canvas) canvas.Distance = 1;
    }

    /// <summary>Very wide screens get a view between their width and their height, also when they change while one plays.</summary>
    void FitShape()
    {
        if (shape == Core.Util.Util.GetAspectRatio()) return;
        shape = Core.Util.Util.GetAspectRatio();
        if (Object.Get<CanvasScaler>() is { } scaler) scaler.Match = shape == "21:9" ? 0.5f : 1;
    }

    /// <summary>Shows the player who still lies there the way back again, if nobody answers.</summary>
    public void AwaitRespawn(Player player, float seconds) => Run(AskAgain(player, seconds));

    static IEnumerator<Wait> AskAgain(Player player, float seconds)
    {
        yield return Wait.RealSeconds(seconds);
        if (player is { isMainPlayer: true, currentState: Entity.State.Dead } && Scenes.First<UIRespawn>() == null) Entity.showRespawnUI(true);
    }

    static void ShowGameAgain()
    {
        ShowUIObjects();
        Game.HideEntitiesLayer(false);
        if (Game.Instance is { } game) game.windowIsOpen = false;
    }
}
