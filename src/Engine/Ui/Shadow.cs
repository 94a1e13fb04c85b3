using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Draws the label or image on the same object a second time, behind itself and with an offset.</summary>
[ForArchives]
public sealed class Shadow : Component
{
    public Color Color { get; set => Show(ref field, value); } = new(0, 0, 0, 0.5f);
    /// <summary>The offset to the right and upward, in units.</summary>
    public Vector2 Distance { get; set => Show(ref field, value); } = new(1, -1);
    /// <summary>With a width, the shadow of a text is soft and reaches that far around it, so that it can be read on any ground.</summary>
    public float Width { get; set => Show(ref field, value); }
}
