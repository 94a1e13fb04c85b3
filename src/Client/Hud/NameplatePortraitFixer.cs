using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>Gives a panel the frame that its player has chosen.</summary>
public sealed class NameplatePortraitFixer : Component
{
    [Required] public NameplatePortraitFixerData settings = null!;
    public Image? portraitFrame, nameplatePlate, nameplateBackground, nameplateLvlCircle;
    [Required] public UIPlayerPanel playerPanel = null!;

    /// <summary>What was asked for last; it may look like the usual one.</summary>
    PortraitFrameId? asked;

    protected override void OnUpdate()
    {
        if (playerPanel.portraitFrame is { } frame && frame != asked) ApplyPortrait(frame);
    }

    /// <summary>Shows a frame at once.</summary>
    public void SetPortrait(PortraitFrameId frame)
    {
        playerPanel.SetPortraitFrame(frame);
        ApplyPortrait(frame);
    }

    public void ApplyPortrait(PortraitFrameId frame)
    {
        asked = frame;
        if (settings.FindByFrame(frame) is not { } look)
        {
            Log.Warning($"No matching portrait found for frame '{frame}' (and no Default fallback).");
            return;
        }
        Show(portraitFrame, look.portraitSprite);
        Show(nameplatePlate, look.Nameplate_Plate);
        Show(nameplateBackground, look.Nameplate_Background);
        Show(nameplateLvlCircle, look.Nameplate_LvlCircle);
    }

    static void Show(Image? image, Sprite? sprite)
    {
        if (image.IsAlive() && sprite != null) image.Sprite = sprite;
    }
}
