using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Draws an outline around the label or image on the same object.</summary>
[ForArchives]
public sealed class Outline : Component
{
    public Color Color { get; set => Show(ref field, value); } = Color.Black;
    /// <summary>The width of the outline in units.</summary>
    public float Distance { get; set => Show(ref field, value); } = 1;
}
