using Everglow.Engine.Resources;

namespace Everglow.Engine.Ui;

/// <summary>Clips everything below it to the shape of its own graphic.</summary>
[ForArchives]
public sealed class ShapeMask : RectPart
{
    /// <summary>Whether the graphic itself is visible.</summary>
    public bool ShowGraphic { get; set; } = true;
    public Graphic? Graphic => Object.Get<Graphic>();

    private protected override void Known(UiRect rect, bool isOn) => rect.Shape = isOn ? this : null;
}
