namespace Everglow.Offers;

/// <summary>Shows on the menu's button that there is something to unwrap or to take in the shop.</summary>
public sealed class IAPShopMenuBadge : Component
{
    [Required] public SceneObject badge = null!;

    protected override void OnEnabled()
    {
        Hear(IAPShopService.AttentionChanged, Refresh);
        Refresh();
    }

    void Refresh() => badge.IsActive = IAPShopService.NeedsAttention();
}
