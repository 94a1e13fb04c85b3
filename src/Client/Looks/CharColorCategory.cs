namespace Everglow.Looks;

/// <summary>What of a character a colour is for; the last three belong to the armour.</summary>
public enum CharColorCategory { Hair, Skin, Eyes, Base, Trim, Accessory }
