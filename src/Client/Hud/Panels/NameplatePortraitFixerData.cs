using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Hud;

/// <summary>The art of each portrait frame, and its name in the list to choose from.</summary>
public sealed class NameplatePortraitFixerData
{
    public List<NameplatePortraitFixerSettings> settings = [];

    /// <summary>Falls back to the plain frame for an unknown one.</summary>
    public NameplatePortraitFixerSettings? FindByFrame(PortraitFrameId frame) => settings.Find(it => it.frame == frame) ?? FindDefault();
    public NameplatePortraitFixerSettings? FindDefault() => settings.Find(static it => it.frame == PortraitFrameId.Default);
}

public sealed class NameplatePortraitFixerSettings
{
    public PortraitFrameId frame;
    public string displayName = "", description = "";
    public Sprite? portraitSprite;
    /// <summary>The plate around the health, the ground behind the head, and the plate of the level.</summary>
    public Sprite? Nameplate_Plate, Nameplate_Background, Nameplate_LvlCircle;
}
