using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Tools;

/// <summary>Lies over the world, and under all else, to take the click that says where clones go.</summary>
public sealed class DevCloneGround : Component, IPointerClick
{
    [Required] public UIDevClonePanel panel = null!;

    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == PointerButton.Left) panel.PlaceAt(e.Position);
    }

    protected override void OnEnabled() => this.OnCancel(() => panel.SetArmed(false));
}
