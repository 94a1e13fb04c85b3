using Everglow.Engine.Input;
using Everglow.Input;

namespace Everglow.Films;

/// <summary>Lies behind a dialog, which has the keys until it is answered.</summary>
public sealed class DialogGround : Component
{
    static DialogGround? shown;

    public static bool IsShown => shown is { IsRunning: true };

    /// <summary>Raised when Escape is pressed.</summary>
    public Signal Left { get; } = new();

    protected override void OnEnabled() => shown = this;

    protected override void OnUpdate()
    {
        if (Devices.Keyboard[Key.Escape].WentDown && !InputManager.IsTextInputFocused) Left.Raise();
    }
}
