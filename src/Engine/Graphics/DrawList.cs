using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Everything of the present scene that can be drawn, shared out among the queues of groups.</summary>
static class DrawList
{
    static readonly List<Drawable> Items = [];
    static readonly List<SpriteMask> Masks = [];
    static int sharedOut = -1;

    /// <summary>What stands in no group.</summary>
    public static DrawQueue Root { get; } = new();

    public static void Reset()
    {
        Items.Clear();
        Masks.Clear();
        Root.Clear();
        sharedOut = -1;
    }

    public static void Add(Drawable item)
    {
        Changed();
        if (item.IsListed) return;
        item.IsListed = true;
        Items.Add(item);
    }

    public static void Add(SpriteMask mask)
    {
        Changed();
        if (!Masks.Contains(mask)) Masks.Add(mask);
    }

    /// <summary>Says that something was switched on or off.</summary>
    public static void Changed() => sharedOut = -1;

    /// <summary>Brings all queues up to date.</summary>
    public static void Refresh()
    {
        if (sharedOut != Host.Current.TreeVersion) ShareOut();
        Host.Current.NumberTree();
        Root.Sort();
    }

    static void ShareOut()
    {
        sharedOut = Host.Current.TreeVersion;
        Root.Clear();
        int kept = 0;
        for (int i = 0; i < Items.Count; i++)
        {
            var item = Items[i];
            if (!item.IsOn)
            {
                item.IsListed = false;
                continue;
            }
            Items[kept++] = item;
            if (item is SortingGroup group) group.Queue.Clear();
        }
        Items.RemoveRange(kept, Items.Count - kept);
        Masks.RemoveAll(static mask => !mask.IsOn);
        foreach (var item in Items)
        {
            var above = item is SortingGroup ? item.Transform.Parent : item.Transform;
            var group = GroupAt(above);
            item.Ground = GroundAbove(item.Transform.Parent);
            (group?.Queue ?? Root).Add(item);
        }
        foreach (var mask in Masks) (GroupAt(mask.Transform)?.Queue ?? Root).Masks.Add(mask);
        Root.Outer = null;
        foreach (var item in Items)
            if (item is SortingGroup group) group.Queue.Outer = GroupAt(group.Transform.Parent)?.Queue ?? Root;
    }

    static SortingGroup? GroupAt(Transform? at)
    {
        for (; at != null; at = at.Parent)
            if (at.Object.Get<SortingGroup>() is { IsOn: true } group) return group;
        return null;
    }

    static Drawable? GroundAbove(Transform? at)
    {
        for (; at != null; at = at.Parent)
        {
            var components = at.Object.Components;
            for (int i = 1; i < components.Count; i++)
                if (components[i] is Drawable { IsGround: true, IsOn: true } ground and not SortingGroup) return ground;
        }
        return null;
    }
}
