using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;

namespace Everglow.Toolbox;

/// <summary>Prepares a scene in which animations of players are looked at: of its cameras, the ghost's begins.</summary>
[ForArchives]
public sealed class VorlanPlayerAnimationControls_Editor : Component
{
    public Camera? ghostCamera, closeCamera, normalCamera, farCamera;
    public SceneObject? player;
    public Animator? animator;

    protected override void OnStart()
    {
        if (player.IsAlive()) player.IsActive = true;
        foreach (var camera in (Camera?[])[ghostCamera, closeCamera, normalCamera, farCamera])
            if (camera.IsAlive()) camera.Object.IsActive = camera == ghostCamera;
    }
}
