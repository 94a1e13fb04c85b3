using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Everything in the scene that can be drawn, sorted into the queues of its groups.</summary>
static class DrawList
{
    static readonly List<SpriteMask> Masks = [];
    static readonly List<DrawQueue> Gaps = [];
    static readonly List<Drawable> Changes = [];
    static bool hasNewMasks;

    /// <summary>The queue of everything outside any group.</summary>
    public static DrawQueue Root { get; } = new();

    public static void Reset()
    {
        Masks.Clear();
        Changes.Clear();
        Root.Clear();
    }

    /// <summary>Records an item that was enabled or disabled.</summary>
    public static void Changed(Drawable item)
    {
        Changes.Add(item);
        // Groups and canvases also decide where everything below them belongs.
        if (item.IsGround) Host.Current.Moved.Add(item.Transform);
    }

    /// <summary>Records a mask that was enabled or disabled.</summary>
    public static void Changed(SpriteMask mask)
    {
        hasNewMasks = true;
        if (!Masks.Contains(mask)) Masks.Add(mask);
    }

    /// <summary>Updates all queues.</summary>
    public static void Refresh()
    {
        var moved = Host.Current.Moved;
        if (moved.Count > 0 || hasNewMasks) PlaceMasks();
        foreach (var branch in moved)
            if (!branch.IsDead) branch.Object.GetAllBelow(Changes);
        moved.Clear();
        foreach (var item in Changes) Place(item);
        Changes.Clear();
        CloseGaps();
        Host.Current.NumberTree();
        DrawQueue.BeginDraw();
    }

    static void PlaceMasks()
    {
        hasNewMasks = false;
        foreach (var mask in Masks)
        {
            mask.Queue?.Masks.Remove(mask);
            mask.Queue = mask.IsOn ? QueueAt(mask.Transform) : null;
            mask.Queue?.Masks.Add(mask);
        }
        Masks.RemoveAll(static mask => !mask.IsOn);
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
            if (group != null) group.Members.Outer = queue;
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
