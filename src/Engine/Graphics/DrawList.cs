using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Everything in the scene that can be drawn, sorted into the queues of its groups.</summary>
static class DrawList
{
    static readonly List<Drawable> Items = [];
    static readonly List<SpriteMask> Masks = [];
    static readonly List<DrawQueue> Gaps = [];
    static readonly List<Drawable> Switched = [];
    static int sharedOut = -1;

    /// <summary>The queue of everything outside any group.</summary>
    public static DrawQueue Root { get; } = new();

    public static void Reset()
    {
        Items.Clear();
        Masks.Clear();
        Switched.Clear();
        Root.Clear();
        sharedOut = -1;
    }

    /// <summary>Records an item that was enabled or disabled.</summary>
    public static void Changed(Drawable item)
    {
        // Which queue other items belong to depends only on groups and canvases.
        if (item is SortingGroup || item.IsGround) Changed();
        else Switched.Add(item);
        if (item.IsListed || !item.IsOn) return;
        item.IsListed = true;
        Items.Add(item);
    }

    public static void Add(SpriteMask mask)
    {
        Changed();
        if (!Masks.Contains(mask)) Masks.Add(mask);
    }

    /// <summary>Marks the queues of all items as out of date.</summary>
    public static void Changed() => sharedOut = -1;

    /// <summary>Updates all queues.</summary>
    public static void Refresh()
    {
        if (sharedOut != Host.Current.OrderVersion) ShareOut();
        else if (Switched.Count > 0)
        {
            foreach (var item in Switched) Place(item);
            CloseGaps();
        }
        Switched.Clear();
        Host.Current.NumberTree();
        Root.Sort();
    }

    static void ShareOut()
    {
        sharedOut = Host.Current.OrderVersion;
        Root.Masks.Clear();
        int kept = 0;
        for (int i = 0; i < Items.Count; i++)
        {
            var item = Items[i];
            if (item.IsOn) Items[kept++] = item;
            else item.IsListed = false;
            Place(item);
        }
        Items.RemoveRange(kept, Items.Count - kept);
        CloseGaps();
        Masks.RemoveAll(static mask => !mask.IsOn);
        foreach (var mask in Masks) QueueAt(mask.Transform).Masks.Add(mask);
    }

    static void CloseGaps()
    {
        foreach (var queue in Gaps) queue.CloseGaps();
        Gaps.Clear();
    }

    /// <summary>Moves an item to the queue that it belongs to now; most are there already and keep their index.</summary>
    static void Place(Drawable item)
    {
        DrawQueue? queue = null;
        if (item.IsOn)
        {
            var group = item as SortingGroup;
            queue = QueueAt(group == null ? item.Transform : group.IsApart ? null : item.Transform.Parent);
            item.Ground = GroundAbove(item.Transform.Parent);
            if (group != null)
            {
                group.Members.Masks.Clear();
                group.Members.Outer = queue;
            }
        }
        if (queue == item.Queue && (queue == null || item.QueuedAt == item.Transform)) return;
        if (item.Queue is { HasGaps: false } old)
        {
            old.HasGaps = true;
            Gaps.Add(old);
        }
        (item.Queue, item.QueuedAt) = (queue, item.Transform);
        queue?.Add(item);
    }

    static DrawQueue QueueAt(Transform? at)
    {
        for (; at != null; at = at.Parent)
            if (at.Object.DrawGroup is SortingGroup group) return group.Members;
        return Root;
    }

    static Drawable? GroundAbove(Transform? at)
    {
        for (; at != null; at = at.Parent)
            if (at.Object.DrawGround is Drawable ground) return ground;
        return null;
    }
}
