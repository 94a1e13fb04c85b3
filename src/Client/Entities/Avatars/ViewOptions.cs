namespace Everglow.Entities.Avatars;

/// <summary>What the player wants to see of people's things.</summary>
public static class ViewOptions
{
    public static Func<bool> ShowPet = () => true, ShowOtherPets = () => true, ShowOtherCloaks = () => true;
}
