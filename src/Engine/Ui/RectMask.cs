using System.Numerics;

namespace Everglow.Engine.Ui;

/// <summary>Shows what is below it only inside its rectangle.</summary>
public sealed class RectMask : RectPart
{
    /// <summary>How far the edges fade, in units across and up.</summary>
    public Vector2 Softness { get; set; }

    private protected override void Known(UiRect rect, bool isOn) => rect.Mask = isOn ? this : null;
}
