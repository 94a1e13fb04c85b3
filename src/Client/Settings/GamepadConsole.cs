namespace Everglow.Settings;

/// <summary>The controllers with button icons of their own.</summary>
public enum GamepadConsole { Auto, Xbox, PlayStation, NintendoSwitch, SteamDeck }
