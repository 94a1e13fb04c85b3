using System.Numerics;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Resources;

/// <summary>A tree of objects read from a file, ready to be copied into the scene.</summary>
public sealed class Template
{
    readonly ObjectNode[] nodes;
    readonly ComponentNode[] components;

    internal Template(string name, ObjectNode root)
    {
        (Name, Root) = (name, root);
        var (all, parts) = (new List<ObjectNode>(), new List<ComponentNode>());
        Number(root);
        (nodes, components) = ([.. all], [.. parts]);

        void Number(ObjectNode node)
        {
            node.Index = all.Count;
            all.Add(node);
            foreach (var component in node.Components)
            {
                component.Index = parts.Count;
                parts.Add(component);
            }
            foreach (var child in node.Children) Number(child);
        }
    }

    public string Name { get; }
    internal ObjectNode Root { get; }

    /// <summary>Puts a copy into the scene. With <paramref name="keepWorld"/> the template's place counts in the world.</summary>
    public SceneObject Instantiate(Transform? parent = null, bool keepWorld = false, bool active = true)
    {
        var copy = new Copy(nodes.Length, components.Length);
        var root = Make(Root, keepWorld ? null : parent, false, copy);
        root.Name = Name + "(Clone)";
        Fill(copy, true);
        Fill(copy, false);
        foreach (var component in copy.Components) component.OnFieldsRead();
        if (keepWorld && parent != null) root.Transform.SetParent(parent);
        root.IsActive = active;
        return root;
    }

    static SceneObject Make(ObjectNode node, Transform? parent, bool active, Copy copy)
    {
        var it = new SceneObject(node.Name, parent, active);
        copy.Objects[node.Index] = it;
        if (node.Tag != null) it.Tag = node.Tag;
        if (node.Layer >= 0) it.Layer = node.Layer;
        if (node.Place.IsRect) it.Add<UiRect>();
        PutAt(it.Transform, node.Place);
        foreach (var component in node.Components) copy.Components[component.Index] = it.Add(component.Type);
        foreach (var child in node.Children) Make(child, it.Transform, child.IsActive, copy);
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

    void Fill(Copy copy, bool references)
    {
        foreach (var node in components)
        {
            var component = copy.Components[node.Index];
            foreach (var (member, value) in node.Fields)
            {
                if (value.IsReference != references) continue;
                try { member.Set(component, value.Make(copy)); }
                catch (Exception error) { Host.Report(component, $"{Name}.xml({node.Line}), {member.Name}", error.InnerException ?? error); }
            }
            if (!references) continue;
            foreach (var listener in node.Listeners)
                if (Target(copy.Objects[listener.Target.Index], listener.Type) is { } target)
                    AddStored(Members.Of(node.Type).Signal(component, listener.Event), new(target, listener.Method, listener.Arguments, listener.IsOn));
        }
    }

    static Component? Target(SceneObject it, Type type)
    {
        foreach (var component in it.Components)
            if (type.IsInstanceOfType(component)) return component;
        return null;
    }

    internal static void AddStored(object? signal, StoredListener listener) => (signal as ISignal)?.AddStored(listener);
}
