using Everglow.Audio;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Films;

/// <summary>Prepares what the game prepares otherwise, when the editor runs in its place.</summary>
public sealed class EditorStart : Component
{
    /// <summary>From this height of the window on, everything grows with it.</summary>
    const float UsualHeight = 900;

    [Required] public CanvasScaler scaler = null!;

    protected override void OnCreated()
    {
        AudioManager.Init();
        // Whatever display players have chosen for the game.
        var options = Host.Current.Options;
        Screen.Set(options.Width, options.Height, WindowKind.Window);
    }

    protected override void OnEnabled()
    {
        Hear(Screen.Resized, Fit);
        Fit();
    }

    void Fit() => scaler.Fixed = MathF.Max(1, Screen.Height / UsualHeight);
}
