namespace Everglow.Engine.Graphics;

/// <summary>When something is drawn. Layers and orders only decide within one stage.</summary>
enum DrawStage : byte
{
    Cameras,
    Overlays,
    /// <summary>See <see cref="Ui.Foremost"/>.</summary>
    Foremost,
    /// <summary>The same, but photographs leave it out.</summary>
    Last,
}
