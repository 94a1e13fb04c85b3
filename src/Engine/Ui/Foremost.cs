using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>
/// Draws the overlay canvas beside it over everything without this component, whatever the layers and orders. It is not for archives,
/// so nothing of theirs can hide what the game asks.
/// </summary>
public sealed class Foremost : Component
{
    /// <summary>Whether photographs without overlays show it nevertheless.</summary>
    public bool InPhotographs { get; set; }

    internal DrawStage Stage => !IsRunning ? DrawStage.Overlays : InPhotographs ? DrawStage.Foremost : DrawStage.Last;

    protected override void OnCreated() => Object.Get<Canvas>()?.Foremost = this;
}
