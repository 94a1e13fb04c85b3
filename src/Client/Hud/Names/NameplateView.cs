/*
 * Offers a setter for each text, colour and icon of a nameplate. The three labels are required and
 * written straight away, while the icon and both containers are optional and skipped when unset or
 * destroyed. The guild icon's container is switched by both SetGuildIcon and SetGuildVisible, so
 * the later call decides.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>What stands over a player's head.</summary>
public sealed class NameplateView : Component
{
    [Required] public TextLabel nameText = null!, guildText = null!, titleText = null!;
    public Image? guildIcon;
    public SceneObject? guildIconContainer, titleContainer;
    /// <summary>Where health and auras go.</summary>
    [Required] public SceneObject healthBarParent = null!;
    public int healthBarSiblingIndex = 1;

    public void SetName(string text) => nameText.Text = text;
    public void SetGuild(string text) => guildText.Text = text;
    public void SetTitle(string text) => titleText.Text = text;
    public void SetNameColor(Color color) => nameText.Color = color;
    public void SetGuildColor(Color color) => guildText.Color = color;
    public void SetTitleColor(Color color) => titleText.Color = color;

    public void SetGuildIcon(Sprite? sprite)
    {
        if (guildIcon.IsAlive()) guildIcon.Sprite = sprite;
        // A null sprite hides the container, so no empty box is left beside the guild.
        if (guildIconContainer.IsAlive()) guildIconContainer.IsActive = sprite != null;
    }

    public void SetTitleVisible(bool visible)
    {
        if (titleContainer.IsAlive()) titleContainer.IsActive = visible;
    }

    public void SetGuildVisible(bool visible)
    {
        guildText.Object.IsActive = visible;
        // The icon needs a sprite as well as the wish to be seen, so SetGuildIcon has to come
        // before this call.
        if (guildIconContainer.IsAlive()) guildIconContainer.IsActive = visible && guildIcon.OrNull()?.Sprite != null;
    }
}
