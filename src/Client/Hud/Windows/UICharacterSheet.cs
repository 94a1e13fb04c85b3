using Everglow.Engine.Text;
using Everglow.Entities;

namespace Everglow.Hud;

/// <summary>Shows the player's own name, class and level in the character sheet.</summary>
public sealed class UICharacterSheet : Component
{
    [Required] public TextLabel nameText = null!, classText = null!, levelText = null!;
    /// <summary>Hidden in the game, because nothing fills them in yet and examples would look like the player's own.</summary>
    public List<SceneObject> unfilled = [];

    protected override void OnEnabled()
    {
        if (Entity.mainPlayer is not { } player) return;
        (nameText.Text, classText.Text) = (player.Name, player.className ?? "");
        levelText.Text = player.Level.ToString(CultureInfo.InvariantCulture);
        foreach (var part in unfilled) part.IsActive = false;
    }
}
