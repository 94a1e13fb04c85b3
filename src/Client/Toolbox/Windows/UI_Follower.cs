using Everglow.Engine.Graphics;

namespace Everglow.Toolbox;

/// <summary>Keeps an element on an overlay canvas over an object in the world.</summary>
[LooksOnly, ForArchives]
public sealed class UI_Follower : Component
{
    const float Depth = -12.1f;

    public Transform? followThis;
    public Camera? cam;

    protected override void OnUpdate()
    {
        if (followThis.IsAlive() && cam.IsAlive()) Transform.WorldPosition = cam.WorldToScreen(followThis.WorldPosition) with { Z = Depth };
    }
}
