namespace Everglow.Hud;

// Typed commands that open a window.
static class WindowCommands
{
    [ChatCommand("nchar")] static void HandleNewCharacter() => UIWindowManager.instance?.ShowNewCharacterScreen();
}
