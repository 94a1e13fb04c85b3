using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Settings;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Hud;

/// <summary>The root of everything that is drawn over the world.</summary>
public sealed partial class HUDCanvas : Component
{
    static HUDCanvas? current;
    bool hasChat;

    /// <summary>The present HUD, or null outside of the game.</summary>
    public static HUDCanvas? instance => current.OrNull();

    protected override void OnEnabled()
    {
        HearOfTargets();
        Hear(Visit.Began, ShowPlayer);
        Hear(Area.MoveToArea, CreateChat);
        Hear(Area.changingMaps, CloseAllApopWindows);
        // The countdown to the respawn needs the place of the dialog.
        Hear(Entity.DeathStarted, static it =>
        {
            if (it.isMainPlayer && Game.IsTalking) CloseAllApopWindows();
        });
        Hear(GameHold.Changed, MakeRoom);
        Hear(SettingsManager.BloomStrengthUpdated, static _ => PostProcessingEffectsManager.Instance?.ApplyPlayerBloom());
        Hear(SettingsManager.HudScaleUpdated, ChangeHUDScale);
        Hear(SettingsManager.WindowScaleUpdated, ChangeWinScale);
        Hear(SettingsManager.AntiAliasingUpdated, SetAA);
        Hear(SettingsManager.HDRUpdated, SetHDR);
        Hear(SettingsManager.PostProcessingUpdated, SetPostProcessing);
    }

    /// <summary>The player's panel is disabled until there is a player to show.</summary>
    void ShowPlayer() => playerInfoPanel.SetPlayerInfo(Entity.mainPlayer);

    /// <summary>The chat is created together with the first map.</summary>
    void CreateChat(ResponseAreaJoin data)
    {
        if (hasChat) return;
        bool isMobile = HUDManager.instance is { isMobile: true };
        if (Templates.Make(isMobile ? "UI/UIChatMobile" : "UI/UIChat", Transform) is not { } chat) return;
        (hasChat, chat.Name) = (true, "UIChat(clone)");
        if (Object.Find("SafeArea/Names")?.Transform is not { Parent: { } area } names) return;
        chat.Transform.SetParent(area, false);
        chat.Transform.Index = names.Index + 1;
    }

    protected override void OnStart()
    {
        current = this;
        PostProcessingEffectsManager.Instance?.ApplyPlayerBloom();
        ChangeHUDScale(SettingsManager.HudScale);
        ChangeWinScale(SettingsManager.WindowScale);
        SetAA(SettingsManager.AntiAliasing);
        SetHDR(SettingsManager.UseHDR);
        SetPostProcessing(SettingsManager.UsePostProcessing);
        SettingsManager.FpsLimitAction(SettingsManager.FpsLimit);
    }

    protected override void OnDestroyed()
    {
        if (current == this) current = null;
    }

    protected override void OnUpdate()
    {
        AuraNews.DrainAuraTextQueues();
        FitShape();
    }

    /// <summary>On a very wide screen the scale also depends on the width. Players may resize the window at any time.</summary>
    void FitShape()
    {
        float match = Util.GetAspectRatio() == "21:9" ? 0.5f : 1;
        if (Object.Get<CanvasScaler>() is { } scaler && scaler.Match != match) scaler.Match = match;
    }

    /// <summary>Sets the anti-aliasing of the world, from 0 to 3.</summary>
    /// <remarks>Without a graphics card it would halve the frame rate, so it stays off.</remarks>
    public void SetAA(int level)
    {
        if (Camera.Main is { } world) world.Smoothing = GlContext.Current is { IsSoftware: true } ? 0 : level;
    }

    /// <summary>Keeps colours brighter than white, which the bloom needs.</summary>
    public void SetHDR(bool enabled)
    {
        if (Camera.Main is { } world) world.HalfFloat = enabled;
        if (HUDManager.instance?.UICamera is { } ui) ui.HalfFloat = enabled;
    }

    public void SetPostProcessing(bool enabled)
    {
        if (Camera.Main is { } world) world.PostEffects = enabled && SettingsManager.CanDrawEffects;
    }

    const float maxBloom = 10, MaxBloomSlider = SettingsManager.MostBloom;

    /// <summary>The strength of the bloom, by the setting.</summary>
    public Curve? bloomCurve;

    public float BloomIntensityFor(float slider) =>
        slider <= 0 || bloomCurve == null ? 0 : bloomCurve.At(MathF.Min(slider, MaxBloomSlider)) * maxBloom;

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

    /// <summary>The height of the screen in the units of windows.</summary>
    public static float WindowHeight(float hs) => 1250 - (hs * 0.5f - 0.5f) * 1250;

    /// <summary>Closes everything in the window list.</summary>
    /// <param name="keepApop">Whether an open dialog popup and its panels stay open.</param>
    public static void CloseAllWindows(bool keepApop) => GameWindows.CloseAll(keepApop);

    /// <summary>Closes everything in the window list, dialog popups too.</summary>
    public static void CloseAllWindowss() => CloseAllWindows(false);

    public static void CloseAllApopWindows() => Game.currentApop.OrNull()?.Object.Destroy();
}
