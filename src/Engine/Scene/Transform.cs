using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>The position, rotation and scale of an object, with its parent and children.</summary>
[ForArchives]
public class Transform : Component
{
    /// <summary>Recursive methods walk the scene, and must not overflow the stack.</summary>
    internal const int MostLevels = 500;
    static readonly List<Transform> NoChildren = [];
    // Most objects have no children; reading one shared list is faster than one for each.
    List<Transform> children = NoChildren;
    Vector3 position, angles, scale = Vector3.One;
    Matrix3x2 world = Matrix3x2.Identity;
    Vector3 worldScale = Vector3.One;
    float worldZ, worldTurn;
    bool isStale = true, hasNewOrder, isWatched;
    int treeOrder, treeEnd;

    // Moving a transform does not touch all that hangs from it. Instead, whoever reads one after any has moved asks its parents first.
    static long moves;
    long placedAt = -1;
    int version, versionAbove;
    /// <summary>Whether <see cref="LookChanged"/> is told of its moves, too.</summary>
    private protected bool TellsMoves;

    public Transform? Parent { get; private set; }
    public IReadOnlyList<Transform> Children => children;
    internal List<Transform> ChildList => children;
    internal int IndexField;

    /// <summary>Its index among its siblings.</summary>
    public int Index
    {
        get => IndexField;
        set
        {
            var siblings = Siblings;
            int to = Math.Clamp(value, 0, siblings.Count - 1);
            if (to == IndexField) return;
            siblings.RemoveAt(IndexField);
            siblings.Insert(to, this);
            Number(siblings, Math.Min(to, IndexField));
            OrderChanged();
            Parent?.ChildrenChanged();
        }
    }

    /// <summary>Its position in the whole tree, depth first.</summary>
    internal int TreeOrder
    {
        get
        {
            Host.Current.NumberTree();
            return treeOrder;
        }
    }

    /// <summary>The same without a check; only right after the tree has been numbered.</summary>
    internal int KnownTreeOrder => treeOrder;

    /// <summary>Its z coordinate in the world.</summary>
    internal float WorldZ
    {
        get
        {
            Place();
            return worldZ;
        }
    }

    List<Transform> Siblings => Parent?.children ?? Host.Current.Roots;

    /// <summary>How many objects there are from the root down to this one.</summary>
    internal int Level
    {
        get
        {
            int level = 0;
            for (var at = this; at != null; at = at.Parent) level++;
            return level;
        }
    }

    /// <summary>The number of levels in its branch, including its own.</summary>
    internal int LevelsBelow()
    {
        int below = 0;
        foreach (var child in children) below = Math.Max(below, child.LevelsBelow());
        return below + 1;
    }

    /// <summary>Moves it to another parent; keeps either its position in the world or the one relative to the parent.</summary>
    public void SetParent(Transform? parent, bool keepWorld = true)
    {
        if (parent == Parent || IsDead) return;
        if (parent is { IsDead: true })
        {
            Log.Error($"{Object.Path}: cannot go below {parent.Object.Name}, which is destroyed");
            return;
        }
        if (parent?.IsBelow(this) == true)
        {
            Log.Error($"{Object.Path}: cannot go below itself");
            return;
        }
        if (parent != null && parent.Level + LevelsBelow() > MostLevels)
        {
            Log.Error($"{Object.Path}: cannot go below {parent.Object.Name}, which lies too deep");
            return;
        }
        var (at, turn, size) = (WorldPosition, WorldTurn, WorldScale);
        Detach();
        Attach(parent);
        Host.Current.BranchVersion++;
        Host.Current.Moved.Add(this);
        if (keepWorld)
        {
            var above = parent?.WorldScale ?? Vector3.One;
            scale = new(Share(size.X, above.X), Share(size.Y, above.Y), Share(size.Z, above.Z));
            WorldTurn = turn;
            WorldPosition = at;
        }
        MarkMoved();
        ParentChanged();
        Object.ActivityMayHaveChanged();
    }

    static float Share(float whole, float part) => part == 0 ? whole : whole / part;

    internal void Attach(Transform? parent)
    {
        Parent = parent;
        if (parent?.children == NoChildren) parent.children = new(1);
        var siblings = Siblings;
        IndexField = siblings.Count;
        siblings.Add(this);
        if (isWatched) parent?.MarkWatched();
        OrderChanged();
        parent?.ChildrenChanged();
    }

    internal void Detach()
    {
        var siblings = Siblings;
        siblings.RemoveAt(IndexField);
        Number(siblings, IndexField);
        OrderChanged();
        Parent?.ChildrenChanged();
    }

    /// <summary>Whoever still refers to something of a destroyed map should not keep all of it in memory.</summary>
    internal void ForgetChildren() => children = NoChildren;

    static void Number(List<Transform> siblings, int from)
    {
        for (int i = from; i < siblings.Count; i++) siblings[i].IndexField = i;
    }

    void OrderChanged()
    {
        Host.Current.TreeVersion++;
        Host.Current.OrderVersion++;
        for (var above = Parent; above is { hasNewOrder: false }; above = above.Parent) above.hasNewOrder = true;
    }

    /// <summary>
    /// Gives everything from here down its tree order. Branches without a change keep theirs while it is high enough, so each has
    /// some numbers to spare.
    /// </summary>
    /// <returns>The first number for what follows.</returns>
    internal int NumberFrom(int next)
    {
        const int MostSpare = 4096;
        bool isKept = treeOrder >= next && treeOrder <= next + MostSpare;
        if (isKept && !hasNewOrder) return treeEnd;
        if (!isKept) (treeOrder, treeEnd) = (next, treeOrder < next ? treeEnd : 0);
        hasNewOrder = false;
        next = treeOrder + 1;
        foreach (var child in children) next = child.NumberFrom(next);
        if (next > treeEnd) treeEnd = next + (next - treeOrder) / 4;
        return treeEnd;
    }

    /// <summary>Destroys all children at once.</summary>
    public void ClearChildren()
    {
        for (int at = 0; at < children.Count;)
        {
            var child = children[at];
            child.Object.DestroyNow();
            if (at < children.Count && children[at] == child) at++;   // it is already being destroyed, further up in this call
        }
    }

    /// <summary>The position relative to the parent.</summary>
    public Vector3 Position
    {
        get => position;
        set
        {
            if (position == value) return;
            position = value;
            MarkMoved();
            PositionWritten();
        }
    }

    /// <summary>The rotation in degrees; only z is drawn.</summary>
    public Vector3 Angles
    {
        get => angles;
        set
        {
            if (angles == value) return;
            angles = value;
            MarkMoved();
        }
    }

    public Vector3 Scale
    {
        get => scale;
        set
        {
            if (scale == value) return;
            scale = value;
            MarkMoved();
        }
    }

    public Vector3 WorldPosition
    {
        get
        {
            Place();
            return new(world.M31, world.M32, worldZ);
        }
        set
        {
            if (Parent == null)
            {
                Position = value;
                return;
            }
            var local = Parent.ToLocal(new Vector2(value.X, value.Y));
            Position = new(local, Share(value.Z - Parent.WorldPosition.Z, Parent.WorldScale.Z));
        }
    }

    /// <summary>The rotation in the world, in degrees counter-clockwise.</summary>
    public float WorldTurn
    {
        get
        {
            Place();
            return worldTurn;
        }
        set
        {
            float above = Parent?.WorldTurn ?? 0;
            var size = Parent?.WorldScale ?? Vector3.One;
            Angles = angles with { Z = size.X * size.Y < 0 ? above - value : value - above };
        }
    }

    /// <summary>The scale including all parents, with sign.</summary>
    public Vector3 WorldScale
    {
        get
        {
            Place();
            return worldScale;
        }
    }

    /// <summary>The matrix from local to world coordinates.</summary>
    public ref readonly Matrix3x2 World
    {
        get
        {
            Place();
            return ref world;
        }
    }

    public Vector2 ToWorld(Vector2 point) => Vector2.Transform(point, World);

    public Vector2 ToLocal(Vector2 point) =>
        Matrix3x2.Invert(World, out var back) ? Vector2.Transform(point, back) : Vector2.Zero;

    void Place()
    {
        if (placedAt != moves) PlaceNow();
    }

    void PlaceNow()
    {
        placedAt = moves;
        Parent?.Place();
        if (!isStale && (Parent == null || Parent.version == versionAbove)) return;
        isStale = false;
        version++;
        float sin = 0, cos = 1;
        if (angles.Z != 0) (sin, cos) = MathF.SinCos(angles.Z * Num.Radians);
        var local = new Matrix3x2(cos * scale.X, sin * scale.X, -sin * scale.Y, cos * scale.Y, position.X, position.Y);
        if (Parent == null)
        {
            (world, worldScale, worldZ, worldTurn) = (local, scale, position.Z, angles.Z);
            return;
        }
        versionAbove = Parent.version;
        world = local * Parent.world;
        worldScale = scale * Parent.worldScale;
        worldZ = Parent.worldZ + position.Z * Parent.worldScale.Z;
        worldTurn = Parent.worldTurn + (Parent.worldScale.X * Parent.worldScale.Y < 0 ? -angles.Z : angles.Z);
    }

    internal void MarkMoved()
    {
        if (isStale) return;
        isStale = true;
        moves++;
        if (TellsMoves) LookChanged();
        if (isWatched) Host.Current.TellWatchers(this);
    }

    /// <summary>Calls back at once whenever its world matrix may have changed after having been read.</summary>
    internal void Watch(Action moved)
    {
        Host.Current.Watchers.Add((Object, moved));
        MarkWatched();
    }

    // Once marked, it stays so.
    void MarkWatched()
    {
        for (var at = this; at is { isWatched: false }; at = at.Parent) at.isWatched = true;
    }

    /// <summary>Whether it is that one, or hangs from it.</summary>
    public bool IsBelow(Transform other)
    {
        for (var at = this; at != null; at = at.Parent)
            if (at == other) return true;
        return false;
    }

    /// <summary>Sets the position without calling <see cref="PositionWritten"/>, for a rectangle that has calculated it itself.</summary>
    private protected void SetPlace(Vector3 value)
    {
        if (position == value) return;
        position = value;
        MarkMoved();
    }

    /// <summary>Copies position, rotation and scale of another transform of the same class.</summary>
    internal virtual void CopyPlace(Transform from) => (Position, Angles, Scale) = (from.position, from.angles, from.scale);

    // Overridden by the rectangles of the interface.
    private protected virtual void PositionWritten() { }
    private protected virtual void ParentChanged() { }

    internal virtual void ChildrenChanged() => TellLook();

    /// <summary>Tells those above, too: a rectangle there was perhaps drawn without this one and its children.</summary>
    internal void TellLook()
    {
        for (var at = this; at != null; at = at.Parent) at.LookChanged();
    }

    internal virtual void ActivityBelowChanged() { }
    /// <summary>Is told of every change that can be seen, of the object itself or of its components.</summary>
    internal virtual void LookChanged() { }

    /// <summary>Takes over parent, children and position of the transform that it replaces.</summary>
    internal void Replace(Transform old)
    {
        Parent = old.Parent;
        IndexField = old.IndexField;
        Siblings[IndexField] = this;
        (children, old.children) = (old.children, NoChildren);
        foreach (var child in children) child.Parent = this;
        (position, angles, scale, version, isWatched) = (old.position, old.angles, old.scale, old.version, old.isWatched);
        old.IsDead = true;
        OrderChanged();
        Host.Current.Moved.Add(this);
        isStale = false;
        MarkMoved();
        PositionWritten();
    }
}
