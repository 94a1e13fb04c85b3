using System.Numerics;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Ui;

/// <summary>Clips everything below it to its rectangle.</summary>
[ForArchives]
public sealed class RectMask : RectPart
{
    /// <summary>The width of the faded edges, horizontally and vertically.</summary>
    public Vector2 Softness { get; set; }

    private protected override void Known(UiRect rect, bool isOn) => rect.Mask = isOn ? this : null;
}
