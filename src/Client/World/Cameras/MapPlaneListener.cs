using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Keeps the audio listener on the plane of the map, in the middle of the camera's view.</summary>
[RunOrder(-60)]
public sealed class MapPlaneListener : Component
{
    Camera? view;

    protected override void OnCreated() => view = Object.GetAbove<Camera>(true);

    protected override void OnLateUpdate()
    {
        if (!view.IsAlive()) return;
        var at = view.Transform.WorldPosition;
        Transform.WorldPosition = at with { Z = 0 };
    }
}
