namespace Everglow.Engine.Ui;

/// <summary>Shows what is below it only where its own picture is.</summary>
public sealed class ShapeMask : RectPart
{
    /// <summary>Whether the picture itself is seen too.</summary>
    public bool ShowGraphic { get; set; } = true;
    public Graphic? Graphic => Object.Get<Graphic>();

    private protected override void Known(UiRect rect, bool isOn) => rect.Shape = isOn ? this : null;
}
