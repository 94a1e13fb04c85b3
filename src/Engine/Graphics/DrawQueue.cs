using System.Runtime.InteropServices;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Items from back to front: by stage, sorting layer, order, z and position in the tree.</summary>
sealed class DrawQueue
{
    struct Entry(Drawable item) : IComparable<Entry>
    {
        public ulong First, Second;
        public readonly Drawable Item = item;
        public readonly Transform At = item.Transform;
        public readonly SortingGroup? Group = item as SortingGroup;
        public readonly Renderer? Renderer = item as Renderer;

        public readonly int CompareTo(Entry other) => First != other.First ? First.CompareTo(other.First) : Second.CompareTo(other.Second);
        public readonly bool IsAfter(in Entry other) => First > other.First || (First == other.First && Second > other.Second);
    }

    const int StageAt = 48;

    static int draw;

    readonly List<Entry> entries = [];
    int shape, sortedFor = -1;
    (int, int) layersAt = (-1, 0);

    /// <summary>The masks that apply to this queue.</summary>
    public List<SpriteMask> Masks { get; } = [];
    public DrawQueue? Outer { get; set; }

    public void Clear()
    {
        entries.Clear();
        Masks.Clear();
    }

    /// <summary>Changes when items come or go, also in the groups in it.</summary>
    public int Version { get; private set; }

    /// <summary>The layers of everything in it.</summary>
    public uint Layers
    {
        get
        {
            var now = (Version, Host.Current.LayerVersion);
            if (layersAt == now) return field;
            layersAt = now;
            field = 0;
            foreach (var entry in entries)
                field |= entry.Group?.Members.Layers ?? (entry.Item.IsGround ? uint.MaxValue : 1u << entry.Item.Object.Layer);
            return field;
        }
    }

    public void Add(Drawable item)
    {
        entries.Add(new(item));
        Changed();
    }

    void Changed()
    {
        for (var queue = this; queue != null; queue = queue.Outer) queue.Version++;
    }

    /// <summary>Whether items of it have moved to another queue.</summary>
    public bool HasGaps { get; set; }

    public void CloseGaps()
    {
        HasGaps = false;
        Changed();
        int kept = 0;
        for (int i = 0; i < entries.Count; i++)
            if (entries[i].Item.Queue == this && !entries[i].At.IsDead) entries[kept++] = entries[i];
        entries.RemoveRange(kept, entries.Count - kept);
    }

    /// <summary>Something new is going to be drawn: each queue sorts itself in its turn. The tree order must be up to date.</summary>
    public static void BeginDraw()
    {
        draw++;
        Overdraw.Begin();
    }

    void Sort()
    {
        if (sortedFor == draw) return;
        sortedFor = draw;
        var all = CollectionsMarshal.AsSpan(entries);
        foreach (ref var entry in all)
        {
            var item = entry.Item;
            entry.First = (ulong)item.Stage << StageAt | (ulong)(uint)item.LayerPlace << 32 | (uint)item.Order ^ 0x80000000;
            entry.Second = (ulong)~Ascending(entry.At.WorldZ) << 32 | (uint)entry.At.KnownTreeOrder;
        }
        // Little changes from frame to frame, so insertion sort is usually fastest.
        int moves = 0, most = all.Length * 4 + 16;
        for (int i = 1; i < all.Length; i++)
        {
            if (!all[i - 1].IsAfter(all[i])) continue;
            var entry = all[i];
            int to = i;
            for (; to > 0 && all[to - 1].IsAfter(entry); to--) all[to] = all[to - 1];
            all[to] = entry;
            if ((moves += i - to) <= most) continue;
            all.Sort();
            return;
        }
    }

    static uint Ascending(float value)
    {
        uint bits = BitConverter.SingleToUInt32Bits(value + 0f);
        return (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
    }

    /// <summary>Adds all drawn items, back to front, with those inside groups.</summary>
    public void List(uint layers, List<Drawable> into)
    {
        Sort();
        foreach (var entry in entries)
            if (entry.Item is SortingGroup group) group.Members.List(layers, into);
            else if (IsSeen(entry.Item, layers)) into.Add(entry.Item);
    }

    static bool IsSeen(Drawable item, uint layers) =>
        item.IsOn && item.IsItem && (item.IsGround || (layers >> item.Object.Layer & 1) != 0) && item.Object.IsDrawn;

    /// <summary>Draws what a camera sees, or the overlays above all cameras.</summary>
    public void Draw(Painter painter, in Sight sight)
    {
        Sort();
        Overdraw.Look(sight.Area);
        var masked = MaskMode.None;
        bool hasHidden = Host.Current.HiddenCount > 0, hasOtherLayers = (Layers & ~sight.Layers) != 0;
        for (int i = 0, count = entries.Count; i < count && i < entries.Count; i++)
        {
            ref readonly var entry = ref CollectionsMarshal.AsSpan(entries)[i];
            // Read from the entry, so that the second pass over all entries need not load the items.
            var stage = (DrawStage)(entry.First >> StageAt);
            if (stage < sight.From) continue;
            if (stage > sight.To) break;
            var item = entry.Item;
            if (!item.IsOn || entry.At.WorldZ < sight.Nearest) continue;
            if (entry.Group != null)
            {
                if ((sight.Layers & entry.Group.Members.Layers) == 0 || (hasHidden && !item.Object.IsDrawn)) continue;
                if (masked != MaskMode.None) StopMask(painter, ref masked);
                entry.Group.Draw(painter, sight);
                continue;
            }
            if (entry.Renderer is { } renderer)
            {
                if ((hasOtherLayers && (sight.Layers >> item.Object.Layer & 1) == 0) || !renderer.CheckView(sight.Area, sight.Frame)
                    || (hasHidden && !item.Object.IsDrawn)) continue;
                if (renderer.Mask != masked) SetMask(painter, renderer.Mask, ref masked);
            }
            else
            {
                if (!IsSeen(item, sight.Layers)) continue;
                if (masked != MaskMode.None) StopMask(painter, ref masked);
            }
            if (entry.Renderer is not SpriteRenderer { Mask: MaskMode.None }) painter.Recorder = null;
            try { item.Draw(painter); }
            catch (Exception error) { Host.Report(item, "draw", error); }
        }
        if (masked != MaskMode.None) StopMask(painter, ref masked);
    }

    void SetMask(Painter painter, MaskMode mode, ref MaskMode masked)
    {
        if (mode == MaskMode.None)
        {
            StopMask(painter, ref masked);
            return;
        }
        if (masked == MaskMode.None && !painter.ResumeShape(shape))
        {
            painter.BeginShape();
            for (var queue = this; queue != null; queue = queue.Outer)
                foreach (var mask in queue.Masks)
                {
                    if (Overdraw.IsFull(painter)) break;
                    mask.Draw(painter);
                }
            shape = painter.ShapeNumber;
        }
        painter.UseShape(mode == MaskMode.Inside);
        masked = mode;
    }

    static void StopMask(Painter painter, ref MaskMode masked)
    {
        painter.EndShape();
        masked = MaskMode.None;
    }
}

/// <summary>The part of the world that is drawn.</summary>
readonly struct Sight(Core.Rect area, uint layers, float nearest, DrawStage from, DrawStage to, bool isMain = false)
{
    public readonly Core.Rect Area = area;
    public readonly uint Layers = layers;
    /// <summary>Items with a lower z are behind the camera.</summary>
    public readonly float Nearest = nearest;
    /// <summary>The first and the last stage of what is drawn.</summary>
    public readonly DrawStage From = from, To = to;
    /// <summary>Whether it is what the main camera sees.</summary>
    public readonly bool IsMain = isMain;
    public readonly int Frame = Host.Current.Clock.Frame;
}
