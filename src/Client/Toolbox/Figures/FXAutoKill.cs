using Everglow.Engine.Graphics;

namespace Everglow.Toolbox;

/// <summary>Draws an effect above others, and destroys it when its clip ends.</summary>
[ForArchives]
public sealed class FXAutoKill : Component
{
    public int SortOrder = 32000;
    public SpriteRenderer? targetSpriteRenderer;

    protected override void OnEnabled()
    {
        if (targetSpriteRenderer.IsAlive()) SortOrder = targetSpriteRenderer.Order + 1;
        if (Object.Get<SpriteRenderer>() is { } own) own.Order = SortOrder;
    }

    [Bindable] public void Kill() => Object.Destroy();
    [Bindable] public void Hide() => Object.IsActive = false;
}
