using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Sends the pointer's doings to the interface.</summary>
public static class UiEvents
{
    internal static void Join(Host host) { }
    public static SceneObject? Selected { get; set; }
}
