namespace Everglow.Settings;

/// <summary>The controllers with signs of their own.</summary>
public enum GamepadConsole { Auto, Xbox, PlayStation, NintendoSwitch, SteamDeck }
