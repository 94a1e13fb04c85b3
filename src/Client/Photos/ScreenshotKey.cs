using Everglow.Engine.Input;
using Everglow.Entities;
using Everglow.Input;

namespace Everglow.Photos;

/// <summary>Photographs the game as the player sees it, with windows and questions.</summary>
public sealed class ScreenshotKey : Component
{
    protected override void OnUpdate()
    {
        if (Entity.mainPlayer is not { IsSpawned: true } || InputManager.IsTextInputFocused) return;
        if (InputManager.KeyPressedThisFrame(Key.PrintScreen)) Photographer.TakeScreenShot();
    }
}
