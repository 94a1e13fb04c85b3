namespace Everglow.Offers;

/// <summary>Shows what belongs to one tab of the shop.</summary>
public abstract class IAPShopPage : Component
{
    public abstract void Bind(IAPShopCatalog catalog, IAPShopSettings settings);

    /// <summary>Called when the player comes to the page.</summary>
    public virtual void OnShown() { }

    public virtual IAPShopTabButton[] CategoryTabs => [];
    /// <summary>The index of the chosen category, or -1.</summary>
    public virtual int SelectedCategoryTab => -1;

    /// <summary>Adds what pops in one after the other when the page appears.</summary>
    public virtual void GetPopTargets(List<SceneObject> into) => AddBelow(Transform, into);

    // What lies in a card or a column pops in with it.
    static void AddBelow(Transform at, List<SceneObject> into)
    {
        foreach (var child in at.Children)
        {
            var it = child.Object;
            if (!it.IsActive) continue;
            if (it.Get<IAPOfferCard>() != null || it.Get<IAPPassTierColumn>() != null || it.Get<IAPRewardSlot>() != null) into.Add(it);
            else AddBelow(child, into);
        }
    }

    internal void PopIn()
    {
        var targets = new List<SceneObject>();
        GetPopTargets(targets);
        IAPPopIn.Play(targets);
    }
}
