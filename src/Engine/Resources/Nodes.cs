using System.Numerics;

namespace Everglow.Engine.Resources;

/// <summary>File and line, for error messages.</summary>
readonly record struct Spot(string File, int Line)
{
    public override string ToString() => Line > 0 ? $"{File}({Line})" : File;
}

/// <summary>An object of a template, after the templates that it uses have been merged in.</summary>
sealed class ObjectNode
{
    public string Name = "";
    public string? Tag;
    public bool IsActive = true, IsDrawnOnceStarted;
    public int Layer = -1;
    public Place Place = new();
    public readonly List<ComponentNode> Components = [];
    public readonly List<ObjectNode> Children = [];
    /// <summary>Its index in the template, depth first.</summary>
    public int Index;
    /// <summary>The ids by which the file that uses this template can refer to its objects.</summary>
    public Dictionary<string, object>? Ids;
    /// <summary>What such a file can set with one attribute, by the attribute's name.</summary>
    public Dictionary<string, Parameter>? Parameters;

    /// <summary>A copy of this node and its children; references between them point into the copy, and others are empty.</summary>
    public ObjectNode Copy()
    {
        var to = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var copy = CopyShape(to);
        copy.Move(to);
        return copy;
    }

    /// <summary>Whether there is a child at that path.</summary>
    public bool Has(string path)
    {
        var at = this;
        foreach (string step in path.Split('/'))
        {
            if (at.Children.Find(child => child.Name == step) is not { } next) return false;
            at = next;
        }
        return true;
    }

    /// <summary>The first object of that name below, depth first.</summary>
    public ObjectNode? FindBelow(string name)
    {
        foreach (var child in Children)
            if ((child.Name == name ? child : child.FindBelow(name)) is { } found) return found;
        return null;
    }

    /// <summary>Takes out, here and below, what archives may not use.</summary>
    /// <param name="leftOut">Receives the names of these classes.</param>
    public void KeepForArchives(SortedSet<string> leftOut)
    {
        foreach (var component in Components)
        {
            component.IsLeftOut = !ForArchivesAttribute.IsOn(component.Type);
            if (component.IsLeftOut) leftOut.Add(component.Type.Name);
            else
                for (int i = 0; i < component.Fields.Count; i++)
                    component.Fields[i] = component.Fields[i] with { Value = component.Fields[i].Value.ForArchives() };
        }
        Components.RemoveAll(static component => component.IsLeftOut);
        foreach (var child in Children) child.KeepForArchives(leftOut);
        foreach (var (id, it) in Ids ?? [])
            if (it is ComponentNode { IsLeftOut: true }) Ids!.Remove(id);
    }

    /// <summary>The number of objects, including itself.</summary>
    public int Count()
    {
        int count = 1;
        foreach (var child in Children) count += child.Count();
        return count;
    }

    /// <summary>The number of levels, including its own.</summary>
    public int Levels()
    {
        int below = 0;
        foreach (var child in Children) below = Math.Max(below, child.Levels());
        return below + 1;
    }

    ObjectNode CopyShape(Dictionary<object, object> to)
    {
        var copy = new ObjectNode
        {
            Name = Name, Tag = Tag, IsActive = IsActive, IsDrawnOnceStarted = IsDrawnOnceStarted, Layer = Layer, Place = Place,
            Ids = Ids, Parameters = Parameters,
        };
        to[this] = copy;
        foreach (var component in Components)
        {
            var made = new ComponentNode(component.Type, component.At);
            made.Fields.AddRange(component.Fields);
            made.Listeners.AddRange(component.Listeners);
            to[component] = made;
            copy.Components.Add(made);
        }
        foreach (var child in Children) copy.Children.Add(child.CopyShape(to));
        return copy;
    }

    void Move(Dictionary<object, object> to)
    {
        if (Ids != null) Ids = Ids.ToDictionary(id => id.Key, id => to.GetValueOrDefault(id.Value, id.Value));
        foreach (var component in Components)
        {
            for (int i = 0; i < component.Fields.Count; i++)
                component.Fields[i] = component.Fields[i] with { Value = component.Fields[i].Value.Moved(to) };
            component.Listeners.RemoveAll(listener => !to.ContainsKey(listener.Target));
            for (int i = 0; i < component.Listeners.Count; i++)
                component.Listeners[i] = component.Listeners[i].Moved(to);
        }
        foreach (var child in Children) child.Move(to);
    }
}

/// <summary>An attribute that a template adds to those who use it.</summary>
/// <param name="Ids">The objects that it changes.</param>
/// <param name="Component">The component that has the field; null if it sets an attribute of the object.</param>
/// <param name="Sets">The name of the field or attribute.</param>
sealed record Parameter(string[] Ids, Type? Component, string Sets);

/// <summary>A component of a template, with the fields that the files set.</summary>
sealed class ComponentNode(Type type, Spot at)
{
    public Type Type { get; } = type;
    public Spot At { get; } = at;
    /// <summary>In a finished template, fields that refer to its objects come first.</summary>
    public readonly List<FieldNode> Fields = [];
    public readonly List<ListenerNode> Listeners = [];
    public int Index, ReferenceCount;
    /// <summary>Whether it was taken out because archives may not use it; references to it are empty.</summary>
    public bool IsLeftOut;

    /// <summary>Sets a field; setting it again moves it to the end.</summary>
    public void Set(FieldNode field)
    {
        Fields.RemoveAll(old => old.Member == field.Member);
        Fields.Add(field);
    }

    public void PutReferencesFirst()
    {
        ReferenceCount = 0;
        for (int i = 0; i < Fields.Count; i++)
        {
            if (!Fields[i].Value.IsReference) continue;
            var field = Fields[i];
            Fields.RemoveAt(i);
            Fields.Insert(ReferenceCount++, field);
        }
    }
}

/// <summary>A field with its value.</summary>
sealed record FieldNode(Member Member, Value Value, Spot At);

/// <summary>A listener that a template sets on a signal.</summary>
sealed record ListenerNode(string Event, ObjectNode Target, Type Type, BoundMethod Method, Value[]? Arguments, bool IsOn)
{
    public ListenerNode Moved(Dictionary<object, object> to) => this with
    {
        Target = (ObjectNode)to[Target],
        Arguments = Arguments == null ? null : Array.ConvertAll(Arguments, argument => argument.Moved(to)),
    };
}

/// <summary>The position of an object: a point, or a rectangle with anchors.</summary>
struct Place()
{
    public bool IsRect;
    public Vector3 At;
    public float Turn;
    public Vector3 Scale = Vector3.One;
    public Vector2 AnchorMin = new(0.5f), AnchorMax = new(0.5f), Pivot = new(0.5f), Size;
}
