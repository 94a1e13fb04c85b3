/*
 * Overrides `_MainTex` of the sprite renderer on its own object, at the start and whenever it is
 * enabled.
 */
using Everglow.Engine.Graphics;

namespace Everglow.Toolbox;

/// <summary>Draws another texture instead of that of its sprite.</summary>
[ForArchives]
public sealed class RememberTexture : Component
{
    public Texture? myTex;
    SpriteRenderer? mySpriteRenderer;

    protected override void OnStart()
    {
        mySpriteRenderer = Object.Get<SpriteRenderer>();
        // Being enabled before the start finds no renderer yet, so the override is applied here.
        OnEnabled();
    }

    protected override void OnEnabled()
    {
        if (myTex != null) mySpriteRenderer?.Override("_MainTex", myTex);
    }
}
