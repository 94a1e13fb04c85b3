using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Resources;

/// <summary>A tree of objects read from a file, which can be instantiated in the scene.</summary>
public sealed class Template
{
    readonly string copyName;
    readonly int objectCount, levels;
    readonly ComponentNode[] components;
    readonly WeakReference<Template> self;
    volatile Template? forArchives;

    internal Template(string name, ObjectNode root)
    {
        (Name, Root, copyName, self) = (name, root, name + "(Clone)", new(this));
        var parts = new List<ComponentNode>();
        Number(root, ref objectCount, parts);
        components = [.. parts];
        levels = root.Levels();
        foreach (var component in components) component.PutReferencesFirst();
    }

    static void Number(ObjectNode node, ref int next, List<ComponentNode> parts)
    {
        node.Index = next++;
        foreach (var component in node.Components)
        {
            component.Index = parts.Count;
            parts.Add(component);
        }
        foreach (var child in node.Children) Number(child, ref next, parts);
    }

    public string Name { get; }

    /// <summary>What archives get of a built-in template: the same, without the components that they may not use.</summary>
    public Template ForArchives
    {
        get
        {
            if (forArchives != null) return forArchives;
            var root = Root.Copy();
            var leftOut = new SortedSet<string>(StringComparer.Ordinal);
            root.KeepForArchives(leftOut);
            var made = new Template(Name, root)
            {
                IsForArchives = true,
                Lack = leftOut.Count == 0 ? null : $"'{Name}' comes without {string.Join(", ", leftOut)}, which archives may not use",
            };
            made.forArchives = made;
            return forArchives = made;
        }
    }

    /// <summary>An object below the root, with all that it holds, as a template of its own. References to other objects are empty there.
    /// </summary>
    public Template? Part(string name) =>
        Root.FindBelow(name) is { } part ? new(name, part.Copy()) { IsForArchives = IsForArchives } : null;

    /// <summary>Says which components this copy lacks; null if it has all.</summary>
    internal string? Lack { get; private init; }
    internal ObjectNode Root { get; }
    /// <summary>Whether an archive has brought it, or uses it.</summary>
    internal bool IsForArchives { get; init; }

    /// <summary>Loads all content that its instances refer to, on any thread.</summary>
    internal void LoadContent(Action<string> fault)
    {
        foreach (var component in components)
        {
            foreach (var field in component.Fields) Load(field.Value, fault);
            foreach (var listener in component.Listeners)
                foreach (var argument in listener.Arguments ?? []) Load(argument, fault);
        }
    }

    static void Load(Value value, Action<string> fault)
    {
        foreach (var content in value.Content)
            if (content.Load(fault) is Sprite sprite) sprite.Texture.Prepare();
    }

    /// <summary>Creates a copy in the scene.</summary>
    /// <remarks>With <paramref name="keepWorld"/> the template's position is in world coordinates, not relative to the parent.</remarks>
    public SceneObject Instantiate(Transform? parent = null, bool keepWorld = false, bool active = true)
    {
        parent = parent.OrNull();
        var origin = new Origin(this);
        CallDepth.EnterCopy(Name, origin, parent, levels);
        try { return Make(origin, parent, keepWorld, active); }
        finally { CallDepth.Leave(); }
    }

    void Fill(Copy copy)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        foreach (var node in components)
        {
            if (IsForArchives) CallDepth.CheckCopy(Name, before);
            Fill(copy, node, 0, node.ReferenceCount);
        }
        foreach (var node in components)
        {
            if (IsForArchives) CallDepth.CheckCopy(Name, before);
            Fill(copy, node, node.ReferenceCount, node.Fields.Count);
        }
        foreach (var node in components)
            foreach (var listener in node.Listeners) Listen(copy, copy.Components[node.Index], listener);
        foreach (var component in copy.Components) Finish(component);
    }

    SceneObject Make(Origin origin, Transform? parent, bool keepWorld, bool active)
    {
        var copy = new Copy(objectCount, components.Length) { Origin = origin };
        // The copy stays inactive until its last field is set, so that no callback sees half of them.
        var root = Make(Root, copyName, keepWorld ? null : parent, false, parent?.Object.Layer ?? 0, copy);
        try { Fill(copy); }
        catch (EndlessException)
        {
            root.DestroyNow();
            throw;
        }
        if (keepWorld && parent != null) root.Transform.SetParent(parent);
        root.Switch(active);
        return root;
    }

    static SceneObject Make(ObjectNode node, string name, Transform? parent, bool active, int layer, Copy copy)
    {
        if (node.Layer >= 0) layer = node.Layer;
        var it = new SceneObject(name, parent, active) { Layer = layer };
        copy.Objects[node.Index] = it;
        it.Origin = copy.Origin;
        if (node.Tag != null) it.Tag = node.Tag;
        if (node.Place.IsRect) it.Add<UiRect>();
        PutAt(it.Transform, node.Place);
        foreach (var component in node.Components)
            copy.Components[component.Index] = it.Add(component.Type);
        foreach (var child in node.Children) Make(child, child.Name, it.Transform, child.IsActive, layer, copy);
        if (node.IsDrawnOnceStarted) Host.Current.Hide(it);
        return it;
    }

    static void PutAt(Transform it, in Place place)
    {
        if (it is UiRect rect)
        {
            (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (place.AnchorMin, place.AnchorMax, place.Pivot);
            rect.SizeDelta = place.Size;
            if (place.At.Z != 0) rect.Position = new(0, 0, place.At.Z);
            rect.Place = new(place.At.X, place.At.Y);
        }
        else it.Position = place.At;
        if (place.Turn != 0) it.Angles = new(0, 0, place.Turn);
        if (place.Scale != Vector3.One) it.Scale = place.Scale;
    }

    static void Fill(Copy copy, ComponentNode node, int from, int to)
    {
        var component = copy.Components[node.Index];
        for (int i = from; i < to; i++)
        {
            var field = node.Fields[i];
            try { field.Member.Set(component, field.Value.Make(copy)); }
            catch (Exception error) { Host.Report(component, $"{field.At}, {field.Member.Name}", error); }
        }
    }

    static void Listen(Copy copy, Component component, ListenerNode listener)
    {
        foreach (var target in copy.Objects[listener.Target.Index].Components)
        {
            if (!listener.Type.IsInstanceOfType(target)) continue;
            object?[]? arguments = listener.Arguments == null ? null
                : Array.ConvertAll(listener.Arguments, argument => argument.Make(copy));
            Members.Of(component.GetType()).Signal(component, listener.Event)
                ?.AddStored(new(target, listener.Method, arguments, listener.IsOn));
            return;
        }
    }

    /// <summary>What brings a component; null if nothing in this template does.</summary>
    ComponentNode? NodeOf(Component component)
    {
        var names = new Stack<string>();
        for (var at = component.Transform; at.Parent is { } above && above.Object.CameWith(at.Object); at = above)
            names.Push(at.Object.Name);
        var node = Root;
        while (names.TryPop(out string? name) && node != null) node = node.Children.Find(child => child.Name == name);
        return node?.Components.Find(own => own.Type == component.GetType());
    }

    /// <summary>What all objects of one copy share.</summary>
    internal sealed class Origin(Template template)
    {
        // Whoever still refers to a destroyed object should not keep its whole template in memory.
        readonly WeakReference<Template> template = template.self;

        public bool IsForArchives { get; } = template.IsForArchives;

        /// <summary>How many copies of its template hold that transform, one in the other.</summary>
        public int CountAbove(Transform? at)
        {
            int count = 0;
            Origin? last = null;
            for (; at != null; at = at.Parent)
            {
                if (at.Object.Origin is { } other && other != last && other.template == template) count++;
                last = at.Object.Origin;
            }
            return count;
        }

        /// <summary>Says which file and line bring a component; empty if nothing in the template does.</summary>
        public string PlaceOf(Component component) =>
            template.TryGetTarget(out var known) ? known.NodeOf(component)?.At.ToString() ?? "" : "";
    }

    internal static void Finish(Component component)
    {
        try { component.OnFieldsRead(); }
        catch (Exception error) { Host.Report(component, nameof(Component.OnFieldsRead), error); }
    }
}
