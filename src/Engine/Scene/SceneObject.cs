using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>An object in the scene: a name, a transform and components.</summary>
public sealed partial class SceneObject : Lifetime
{
    // No list, which would take more than twice the memory: most objects have two or three, and rarely get others.
    Component[] components = [];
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
        components = [Transform];
        Transform.Attach(parent);
        IsActiveInScene = active && (parent?.Object.IsActiveInScene ?? true);
        ActiveSince = Host.Current.Clock.Frame;
        Host.Current.Names.Add(name, this);
        Host.Current.ObjectCount++;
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

    /// <summary>The layer by which cameras and queries select it, 0 to 31.</summary>
    public int Layer
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (components.Length <= 1) return;          // nothing is drawn of an object that is just being made
            Host.Current.LayerVersion++;
            Transform.LookChanged();
        }
    }

    public Transform Transform { get; private set; }
    public IReadOnlyList<Component> Components => components;
    internal Component[] ComponentArray => components;

    /// <summary>Whether it is active itself; an inactive parent disables it all the same.</summary>
    public bool IsActive
    {
        get => active;
        set
        {
            if (active == value || IsDead || !CallDepth.TryEnter(this)) return;
            try { Switch(value); }
            finally { CallDepth.Leave(); }
        }
    }

    /// <summary>Sets <see cref="IsActive"/> as a part of making it.</summary>
    internal void Switch(bool on)
    {
        if (active == on || IsDead) return;
        active = on;
        ActivityMayHaveChanged();
    }

    /// <summary>Whether it and all its parents are active.</summary>
    public bool IsActiveInScene { get; private set; }

    internal int ActiveSince { get; private set; }
    internal bool WaitsForStart { get; set; }
    /// <summary>Changes when a component comes or goes.</summary>
    internal int ComponentVersion { get; private set; }
    internal bool OutlivesScenes { get; set; }
    /// <summary>Where <see cref="ObjectIndex"/> keeps it.</summary>
    internal int PlaceByName, PlaceByTag;
    /// <summary>The copy of a template that it was made with; null for what code has made.</summary>
    internal Template.Origin? Origin { get; set; }
    /// <summary>Whether a template that archives use has made it.</summary>
    internal bool IsOfArchive => Origin is { IsForArchives: true };

    /// <summary>Whether both were made with the same copy of a template, or by code.</summary>
    public bool CameWith(SceneObject other) => Origin == other.Origin;

    /// <summary>The running sorting group, and the running canvas, on this object.</summary>
    internal Component? DrawGroup, DrawGround;

    /// <summary>Keeps it, and all below it, from being drawn, while everything there goes on.</summary>
    public bool IsHidden
    {
        get;
        set
        {
            if (field == value || IsDead) return;
            field = value;
            if (value) Host.Current.Hide(this);
            else Host.Current.Unhide(this);
        }
    }

    /// <summary>False while it or a parent is hidden, or waits for its components to start.</summary>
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

    /// <summary>The names from the root down to it, for logs.</summary>
    public string Path => Transform.Parent is { } parent ? parent.Object.Path + "/" + name : name;

    public T Add<T>() where T : Component, new() => (T)Add(typeof(T));

    /// <summary>Adds a component by its class. A transform replaces the present one.</summary>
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
        else components = [.. components, component];
        ComponentVersion++;
        if (!IsActiveInScene) return component;
        component.RunCreated();
        component.SwitchOn();
        return component;
    }

    internal void Remove(Component component)
    {
        components = [.. components.Where(other => other != component)];
        ComponentVersion++;
    }

    /// <summary>Moves a component before all others except the transform.</summary>
    internal void PutFirst(Component component) =>
        components = [Transform, component, .. components.Where(other => other != Transform && other != component)];

    /// <summary>The first component of that class, base class or interface.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in components)
            if (component is T found) return found;
        return null;
    }

    /// <summary>The nearest one on this object or its parents.</summary>
    public T? GetAbove<T>(bool inactive = false) where T : class
    {
        for (var at = Transform; at != null; at = at.Parent)
            if ((inactive || at.Object.IsActiveInScene) && at.Object.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>The first one on this object or its children, depth first.</summary>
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

    /// <summary>The object at a path below this one; also finds inactive objects.</summary>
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

    /// <summary>The first object of that name below this one, depth first; also finds inactive objects.</summary>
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

    /// <summary>Calls OnCreated and OnEnabled for all components in the list that still exist and are active.</summary>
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

    /// <summary>First all OnDisabled are called, then all OnDestroyed, both by age.</summary>
    internal static void EndAll(List<Component> all)
    {
        all.Sort(static (a, b) => a.BirthNumber.CompareTo(b.BirthNumber));
        foreach (var component in all) component.SwitchOff();
        // Some may have enabled others once more, such as a doormat that was left.
        foreach (var component in all) component.SwitchOff();
        foreach (var component in all) component.DropRoutines();
        foreach (var component in all)
            if (!component.IsDead) component.RunDestroyed();
    }

    /// <summary>Marks the object and its children as destroyed.</summary>
    internal void Leave()
    {
        foreach (var child in Transform.ChildList) child.Object.Leave();
        Transform.ForgetChildren();
        foreach (var component in components)
        {
            component.IsDead = true;
            component.StopHearing();               // objects of an earlier host are not disabled first
        }
        IsDead = true;
        IsActiveInScene = false;
        if (WaitsForStart) Host.Current.Unhide(this);
        Host.Current.Names.Remove(name, this);
        Host.Current.ObjectCount--;
        if (tag != "") Host.Current.Tags.Remove(tag, this);
    }

    public override string ToString() => name;
}
