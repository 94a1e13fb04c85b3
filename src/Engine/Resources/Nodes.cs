using System.Numerics;

namespace Everglow.Engine.Resources;

/// <summary>An object of a template, with what was taken from used templates already worked in.</summary>
sealed class ObjectNode
{
    public string Name = "";
    public string? Tag;
    public bool IsActive = true, IsDrawnOnceStarted;
    public int Layer = -1;
    public Place Place;
    public readonly List<ComponentNode> Components = [];
    public readonly List<ObjectNode> Children = [];
    /// <summary>Its place in the template, depth first.</summary>
    public int Index;
    /// <summary>The names by which the file that uses this copy reaches into it.</summary>
    public Dictionary<string, object>? Ids;
    public int Line;

    /// <summary>A copy of this and all below, with references among them kept among the copies.</summary>
    public ObjectNode Copy()
    {
        var to = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var copy = CopyShape(to);
        copy.Move(to);
        return copy;
    }

    ObjectNode CopyShape(Dictionary<object, object> to)
    {
        var copy = new ObjectNode { Name = Name, Tag = Tag, IsActive = IsActive, IsDrawnOnceStarted = IsDrawnOnceStarted, Layer = Layer, Place = Place, Ids = Ids, Line = Line };
        to[this] = copy;
        foreach (var component in Components)
        {
            var made = new ComponentNode(component.Type) { Line = component.Line };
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
                component.Fields[i] = (component.Fields[i].Member, component.Fields[i].Value.Moved(to));
            for (int i = 0; i < component.Listeners.Count; i++)
                component.Listeners[i] = component.Listeners[i] with { Target = (ObjectNode)to.GetValueOrDefault(component.Listeners[i].Target, component.Listeners[i].Target) };
        }
        foreach (var child in Children) child.Move(to);
    }
}

/// <summary>A component of a template with the fields that the file names.</summary>
sealed class ComponentNode(Type type)
{
    public Type Type { get; } = type;
    public readonly List<(Member Member, Value Value)> Fields = [];
    public readonly List<ListenerNode> Listeners = [];
    public int Line, Index;

    public void Set(Member member, Value value)
    {
        Fields.RemoveAll(field => field.Member == member);
        Fields.Add((member, value));
    }
}

/// <summary>A stored listener of a template.</summary>
sealed record ListenerNode(string Event, ObjectNode Target, Type Type, BoundMethod Method, object?[]? Arguments, bool IsOn);

/// <summary>Where an object stands: a point, or a rectangle held by anchors.</summary>
struct Place()
{
    public bool IsRect;
    public Vector3 At;
    public float Turn;
    public Vector3 Scale = Vector3.One;
    public Vector2 AnchorMin = new(0.5f), AnchorMax = new(0.5f), Pivot = new(0.5f), Size;
}
