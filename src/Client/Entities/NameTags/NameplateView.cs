/*
 * Lets the code for players set the texts, colours and visible parts of a name plate without
 * knowing its layout. Each setter writes straight to the parts assigned in the template, and
 * nothing is stored besides them.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Entities;

/// <summary>What stands over a player's head: title, name, effects and health.</summary>
public sealed class NameplateView : Component
{
    [Required] public TextLabel nameText = null!, guildText = null!, titleText = null!;
    [Required] public Image guildIcon = null!;
    [Required] public SceneObject guildIconContainer = null!, titleContainer = null!;
    /// <summary>Where the effects and the health bar go.</summary>
    [Required] public SceneObject healthBarParent = null!;
    /// <summary>
    /// Player hangs the health bar at this index and the row of aura icons at 0, under the same
    /// parent.
    /// </summary>
    public int healthBarSiblingIndex = 1;

    public void SetName(string text) => nameText.Text = text;
    public void SetGuild(string text) => guildText.Text = text;
    public void SetTitle(string text) => titleText.Text = text;
    public void SetNameColor(Color color) => nameText.Color = color;
    public void SetGuildColor(Color color) => guildText.Color = color;
    public void SetTitleColor(Color color) => titleText.Color = color;
    public void SetTitleVisible(bool visible) => titleContainer.IsActive = visible;

    /// <summary>
    /// A sprite also switches its container on, so a guild that is to stay hidden needs
    /// SetGuildVisible(false) after this call.
    /// </summary>
    public void SetGuildIcon(Sprite? sprite)
    {
        guildIcon.Sprite = sprite;
        guildIconContainer.IsActive = sprite != null;
    }

    public void SetGuildVisible(bool visible)
    {
        guildText.Object.IsActive = visible;
        // Without a sprite the container stays off even for a visible guild, so no empty frame
        // appears.
        guildIconContainer.IsActive = visible && guildIcon.Sprite != null;
    }
}
