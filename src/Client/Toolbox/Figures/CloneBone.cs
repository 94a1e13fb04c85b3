/*
 * Gives this figure's sprites the pictures of their namesakes in another figure when it is
 * enabled.
 */
using Everglow.Engine.Graphics;

namespace Everglow.Toolbox;

/// <summary>Copies the sprites of another figure once: its "eyes" to the own "eyes_clone".</summary>
[ForArchives]
public sealed class CloneBone : Component
{
    public SceneObject? Clone;
    readonly List<SpriteRenderer> ClonedSprites = [], MySprites = [];

    protected override void OnEnabled()
    {
        MySprites.Clear();
        Object.GetAllBelow(MySprites, true);
        // A filled ClonedSprites means the copying is done; while Clone is missing or has no
        // sprites, the next enabling tries again.
        if (!Clone.IsAlive() || ClonedSprites.Count > 0) return;
        Clone.GetAllBelow(ClonedSprites, true);
        foreach (var sprite in ClonedSprites)
            if (MySprites.FindLast(own => own.Object.Name == sprite.Object.Name + "_clone") is { } own) own.Sprite = sprite.Sprite;
    }
}
