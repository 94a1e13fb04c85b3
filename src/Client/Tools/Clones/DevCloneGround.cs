using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Tools;

/// <summary>Lies over the world, and under all else, to take the click that says where clones go.</summary>
[RunOrder(-150)]                                   // Cancel ends it before any window
public sealed class DevCloneGround : Component, IPointerClick
{
    [Required] public UIDevClonePanel panel = null!;

    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == PointerButton.Left) panel.PlaceAt(e.Position);
    }

    protected override void OnUpdate()
    {
        if (GameInput.Instance?.UICancelControlPressedThisFrame() == true) panel.SetArmed(false);
    }
}
