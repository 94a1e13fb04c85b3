namespace Everglow.Entities;

/// <summary>The six colours of a character.</summary>
public record struct EntityArmorColor(Color Skin, Color Hair, Color Eyes, Color Base, Color Trim, Color Accessory);
