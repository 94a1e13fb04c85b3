using Everglow.Engine.Graphics;

namespace Everglow.Hud;

/// <summary>How each frame of a portrait looks.</summary>
public sealed class NameplatePortraitFixerData
{
    public List<NameplatePortraitFixerSettings> settings = [];

    /// <summary>An unknown frame looks like the usual one.</summary>
    public NameplatePortraitFixerSettings? FindByFrame(PortraitFrameId frame) => settings.Find(entry => entry.frame == frame) ?? FindDefault();
    public NameplatePortraitFixerSettings? FindDefault() => settings.Find(static entry => entry.frame == PortraitFrameId.Default);
}

public sealed class NameplatePortraitFixerSettings
{
    public PortraitFrameId frame;
    public string displayName = "", description = "";
    public Sprite? portraitSprite, Nameplate_Plate, Nameplate_Background, Nameplate_LvlCircle;
}
