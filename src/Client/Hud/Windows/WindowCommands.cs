namespace Everglow.Hud;

// Chat commands that open a window.
static class WindowCommands
{
    [ChatCommand("nchar")] static void HandleNewCharacter() => UIWindowManager.instance?.ShowNewCharacterScreen();
}
