using Everglow.Engine.Graphics;

namespace Everglow.Toolbox;

/// <summary>Moves with the main camera.</summary>
[LooksOnly, ForArchives]
public sealed class UISubCamera : Component
{
    protected override void OnUpdate()
    {
        if (Camera.Main is { } camera) Transform.WorldPosition = camera.Transform.WorldPosition;
    }
}
