namespace Everglow.Entities;

/// <summary>What is drawn of an entity, as far as the entity itself has to tell it something.</summary>
public interface IFigure
{
    /// <summary>Appears where the map places the monster or NPC.</summary>
    void Appear();
    /// <summary>Moves from now on; the object of the monster or NPC is in the scene.</summary>
    void Animate();
    /// <summary>Rebuilds the avatar from the equipment. The present one stays until the new one is ready.</summary>
    void createAvatar();
    /// <summary>Takes the monster shape that the server tells, or without one its own again.</summary>
    void TakeShape(MonsterShape? shape, float size);
    /// <summary>Takes the opacity that the auras leave.</summary>
    void Fade();
    /// <summary>Shows or hides the cape, as the player has chosen.</summary>
    void ShowCape();
    /// <summary>Ends an emote, because the entity moves.</summary>
    void EndEmote();
    /// <summary>Stands up from death.</summary>
    void Revive();
    /// <summary>Removes everything that is drawn.</summary>
    void Vanish();
}
