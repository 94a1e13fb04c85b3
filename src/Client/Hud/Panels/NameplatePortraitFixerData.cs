using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Hud;

/// <summary>What each frame of a portrait looks like, and what it is called where players choose one.</summary>
public sealed class NameplatePortraitFixerData
{
    public List<NameplatePortraitFixerSettings> settings = [];

    /// <summary>The plain frame stands in for one that is not known.</summary>
    public NameplatePortraitFixerSettings? FindByFrame(PortraitFrameId frame) => settings.Find(it => it.frame == frame) ?? FindDefault();
    public NameplatePortraitFixerSettings? FindDefault() => settings.Find(static it => it.frame == PortraitFrameId.Default);
}

public sealed class NameplatePortraitFixerSettings
{
    public PortraitFrameId frame;
    public string displayName = "", description = "";
    public Sprite? portraitSprite;
}
