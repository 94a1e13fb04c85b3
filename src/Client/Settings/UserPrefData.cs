/*
 * Carries a player's display and social switches as plain public fields, which the constructors
 * set all alike, to true unless told otherwise.
 */
namespace Everglow.Settings;

/// <summary>The preferences that the server keeps.</summary>
public sealed class UserPrefData
{
    public bool ShowHelm;
    public bool ShowCloak;
    public bool ShowPet;
    public bool ShowOtherCloaks;
    public bool ShowOtherPets;
    /// <summary>
    /// Neither constructor sets this, so it starts at 0.
    /// </summary>
    public int PortraitPreference;
    public bool Goto;
    public bool Friend;
    public bool Party;
    public bool Guild;
    public bool Whisper;
    public bool Duel;

    public UserPrefData() : this(true) { }

    public UserPrefData(bool all)
    {
        ShowHelm = ShowCloak = ShowPet = ShowOtherCloaks = ShowOtherPets = all;
        Goto = Friend = Party = Guild = Whisper = Duel = all;
    }
}
