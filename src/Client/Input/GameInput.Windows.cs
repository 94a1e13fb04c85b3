namespace Everglow.Input;

/// <summary>Whether windows are open, and which of them gets the keys first.</summary>
[RunOrder(-100)]
public sealed partial class GameInput
{
    /// <summary>Whether a window lies over the game.</summary>
    public bool AnyWindowOpen()
    {
        if (GameIsCovered()) return true;
        if (Landmarks.WindowArea is not { } area) return false;
        for (int i = 0; i < area.Transform.Children.Count; i++)
            if (area.Transform.Children[i].Object is { IsActive: true, Tag: not "WindowSpawnMarker" }) return true;
        return false;
    }

    public bool IsAnyWindowOrPanelOpen() => AnyWindowOpen() || PanelIsOpen();

    protected override void OnUpdate()
    {
        TickListRepeat();
        if (!Cancel.Hear(this) && !KeyBindings.IsListening && !DialogIsOpen()) Steering.Raise(this);
    }
}
