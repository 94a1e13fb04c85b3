/*
 * Polls the frame stored in the panel and, when it differs from the one last applied, swaps the
 * four sprites for those found in the settings.
 */
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Hud;

/// <summary>Draws the frame that a player has chosen around the portrait of a panel.</summary>
public sealed class NameplatePortraitFixer : Component
{
    [Required] public NameplatePortraitFixerData settings = null!;
    [Required] public Image portraitFrame = null!, nameplatePlate = null!, nameplateBackground = null!, nameplateLvlCircle = null!;
    [Required] public UIPlayerPanel playerPanel = null!;

    PortraitFrameId? currentFrame;

    protected override void OnUpdate()
    {
        // A panel without a target has a null frame, which leaves the present art in place.
        if (playerPanel.portraitFrame is { } frame && frame != currentFrame) ApplyPortrait(frame);
    }

    /// <summary>Shows a frame at once, also for a preview.</summary>
    public void SetPortrait(PortraitFrameId frame)
    {
        // The panel has to know it too, or the next OnUpdate would put its old frame back.
        playerPanel.SetPortraitFrame(frame);
        ApplyPortrait(frame);
    }

    void ApplyPortrait(PortraitFrameId frame)
    {
        // Remembered before the search, so a frame without art is warned of once and not at each
        // update.
        currentFrame = frame;
        if (settings.FindByFrame(frame) is not { } look)
        {
            Log.Warning($"No matching portrait found for frame '{frame}' (and no Default fallback).");
            return;
        }
        portraitFrame.Sprite = look.portraitSprite ?? portraitFrame.Sprite;
        nameplatePlate.Sprite = look.Nameplate_Plate ?? nameplatePlate.Sprite;
        nameplateBackground.Sprite = look.Nameplate_Background ?? nameplateBackground.Sprite;
        nameplateLvlCircle.Sprite = look.Nameplate_LvlCircle ?? nameplateLvlCircle.Sprite;
    }
}
