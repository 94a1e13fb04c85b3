namespace Everglow.Looks;

/// <summary>The part of a character that a colour is for; the last three belong to the armour.</summary>
public enum CharColorCategory { Hair, Skin, Eyes, Base, Trim, Accessory }
