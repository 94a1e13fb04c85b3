using Everglow.Engine.Core;

namespace Everglow.Engine.Scene;

/// <summary>A thing in the scene: a name, a place and components.</summary>
public sealed partial class SceneObject : Lifetime
{
    readonly List<Component> components = new(4);
    string name, tag = "";
    bool active, isDying;

    public SceneObject(string name, Transform? parent = null) : this(name, parent, true) { }

    internal SceneObject(string name, Transform? parent, bool active)
    {
        parent = parent.OrNull();
        this.name = name;
        this.active = active;
        Layer = parent?.Object.Layer ?? 0;
        Transform = new Transform { Object = this, Callbacks = Component.CallbackSet.Of(typeof(Transform)) };
        components.Add(Transform);
        Transform.Attach(parent);
        IsActiveInScene = active && (parent?.Object.IsActiveInScene ?? true);
        ActiveSince = Host.Current.Clock.Frame;
        Host.Current.Names.Add(name, this);
        Transform.RunCreated();
        Transform.SwitchOn();
    }

    public string Name
    {
        get => name;
        set
        {
            if (name == value || IsDead) return;
            Host.Current.Names.Remove(name, this);
            name = value;
            Host.Current.Names.Add(name, this);
        }
    }

    public string Tag
    {
        get => tag;
        set
        {
            if (tag == value || IsDead) return;
            if (tag != "") Host.Current.Tags.Remove(tag, this);
            tag = value;
            if (tag != "") Host.Current.Tags.Add(tag, this);
        }
    }

    /// <summary>What cameras and queries go by, 0 to 31.</summary>
    public int Layer { get; set; }
    public Transform Transform { get; private set; }
    public IReadOnlyList<Component> Components => components;

    /// <summary>Its own flag.</summary>
    public bool IsActive
    {
        get => active;
        set
        {
            if (active == value || IsDead) return;
            active = value;
            ActivityMayHaveChanged();
        }
    }

    /// <summary>Its own flag and those of all parents.</summary>
    public bool IsActiveInScene { get; private set; }

    internal int ActiveSince { get; private set; }
    internal bool WaitsForStart { get; set; }
    /// <summary>The running component that draws what is here and below as one item, and the one that graphics here stand on.</summary>
    internal Component? DrawGroup, DrawGround;

    /// <summary>False while it, or something above it, waits for its components to start.</summary>
    public bool IsDrawn
    {
        get
        {
            if (Host.Current.HiddenCount == 0) return true;
            for (var it = Transform; it != null; it = it.Parent)
                if (it.Object.WaitsForStart) return false;
            return true;
        }
    }

    /// <summary>All names from the root down, for logs.</summary>
    public string Path => Transform.Parent is { } parent ? parent.Object.Path + "/" + name : name;

    public T Add<T>() where T : Component, new() => (T)Add(typeof(T));

    /// <summary>Adds a component by its class. A kind of transform takes the place of the present one.</summary>
    public Component Add(Type type)
    {
        if (typeof(Transform).IsAssignableFrom(type) && type.IsInstanceOfType(Transform)) return Transform;
        var component = (Component)Activator.CreateInstance(type)!;
        component.Object = this;
        component.Callbacks = Component.CallbackSet.Of(type);
        if (component is Transform transform)
        {
            transform.Replace(Transform);
            components[0] = Transform = transform;
        }
        else components.Add(component);
        if (!IsActiveInScene) return component;
        component.RunCreated();
        component.SwitchOn();
        return component;
    }

    internal void Remove(Component component) => components.Remove(component);

    /// <summary>Puts a component before all others but the transform.</summary>
    internal void PutFirst(Component component)
    {
        components.Remove(component);
        components.Insert(1, component);
    }

    /// <summary>The first component of a class, base class or interface.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in components)
            if (component is T found) return found;
        return null;
    }

    /// <summary>The nearest one here or in the parents.</summary>
    public T? GetAbove<T>(bool inactive = false) where T : class
    {
        for (var at = Transform; at != null; at = at.Parent)
            if ((inactive || at.Object.IsActiveInScene) && at.Object.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>The first one here or below, depth first.</summary>
    public T? GetBelow<T>(bool inactive = false) where T : class
    {
        if (!inactive && !IsActiveInScene) return null;
        if (Get<T>() is { } own) return own;
        foreach (var child in Transform.ChildList)
            if (child.Object.GetBelow<T>(inactive) is { } found) return found;
        return null;
    }

    public void GetAllBelow<T>(List<T> into, bool inactive = false) where T : class
    {
        if (!inactive && !IsActiveInScene) return;
        foreach (var component in components)
            if (component is T found) into.Add(found);
        foreach (var child in Transform.ChildList) child.Object.GetAllBelow(into, inactive);
    }

    /// <summary>The object at a path below this one, inactive ones too.</summary>
    public SceneObject? Find(string path)
    {
        var at = Transform;
        var rest = path.AsSpan();
        while (!rest.IsEmpty)
        {
            int slash = rest.IndexOf('/');
            var step = slash < 0 ? rest : rest[..slash];
            rest = slash < 0 ? default : rest[(slash + 1)..];
            Transform? next = null;
            foreach (var child in at.ChildList)
                if (step.SequenceEqual(child.Object.name))
                {
                    next = child;
                    break;
                }
            if (next == null) return null;
            at = next;
        }
        return at == Transform ? null : at.Object;
    }

    /// <summary>The first object of that name below this one, depth first, inactive ones too.</summary>
    public SceneObject? FindDeep(string name)
    {
        foreach (var child in Transform.ChildList)
        {
            if (child.Object.name == name) return child.Object;
            if (child.Object.FindDeep(name) is { } found) return found;
        }
        return null;
    }

    internal void ActivityMayHaveChanged()
    {
        bool now = active && (Transform.Parent?.Object.IsActiveInScene ?? true);
        if (now == IsActiveInScene || IsDead) return;
        Host.Current.TreeVersion++;
        var all = Host.Current.Borrow();
        if (now)
        {
            SetActiveInScene(true, all);
            Wake(all);
        }
        else
        {
            SetActiveInScene(false, all);
            foreach (var component in all) component.SwitchOff();
            foreach (var component in all) component.DropRoutines();
        }
        Host.Current.Return(all);
        Transform.Parent?.ActivityBelowChanged();
    }

    void SetActiveInScene(bool now, List<Component> into)
    {
        IsActiveInScene = now;
        ActiveSince = Host.Current.Clock.Frame;
        into.AddRange(components);
        foreach (var child in Transform.ChildList)
            if (child.Object.active) child.Object.SetActiveInScene(now, into);
    }

    /// <summary>Runs the first callbacks of everything in the list that is still there and active.</summary>
    static void Wake(List<Component> all)
    {
        foreach (var component in all) component.RunCreated();
        foreach (var component in all) component.SwitchOn();
    }

    internal void CollectAll(List<Component> into)
    {
        into.AddRange(components);
        foreach (var child in Transform.ChildList) child.Object.CollectAll(into);
    }

    internal override void End()
    {
        if (isDying) return;
        isDying = true;
        var all = Host.Current.Borrow();
        CollectAll(all);
        EndAll(all);
        Host.Current.Return(all);
        var parent = Transform.Parent;
        Leave();
        Transform.Detach();
        parent?.ActivityBelowChanged();
    }

    /// <summary>First everything is switched off, then everything says farewell, both by age.</summary>
    internal static void EndAll(List<Component> all)
    {
        all.Sort(static (a, b) => a.BirthNumber.CompareTo(b.BirthNumber));
        foreach (var component in all) component.SwitchOff();
        foreach (var component in all) component.DropRoutines();
        foreach (var component in all)
            if (!component.IsDead) component.RunDestroyed();
    }

    /// <summary>Marks all of it as destroyed.</summary>
    internal void Leave()
    {
        foreach (var child in Transform.ChildList) child.Object.Leave();
        foreach (var component in components) component.IsDead = true;
        IsDead = true;
        IsActiveInScene = false;
        if (WaitsForStart) Host.Current.Unhide(this);
        Host.Current.Names.Remove(name, this);
        if (tag != "") Host.Current.Tags.Remove(tag, this);
    }

    public override string ToString() => name;
}
