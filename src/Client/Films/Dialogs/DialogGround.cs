using Everglow.Input;

namespace Everglow.Films;

/// <summary>Lies behind a dialog, which has the keys until it is answered.</summary>
public sealed class DialogGround : Component
{
    static DialogGround? shown;

    public static bool IsShown => shown is { IsRunning: true };

    /// <summary>Raised when the dialog is left with Cancel.</summary>
    public Signal Left { get; } = new();

    protected override void OnEnabled()
    {
        shown = this;
        this.OnCancel(Left.Raise);
    }
}
