using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Ui.Settings;

namespace Everglow.Hud;

/// <summary>The root of everything that lies over the world.</summary>
public sealed class HUDCanvas : Component
{
    static HUDCanvas? current;

    /// <summary>The one in the game, or null outside of it.</summary>
    public static HUDCanvas? instance => current.OrNull();

    protected override void OnStart()
    {
        current = this;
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
}
