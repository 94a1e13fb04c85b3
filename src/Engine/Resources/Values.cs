using System.Collections;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>The objects and components of one copy, in the order of the template.</summary>
sealed class Copy(int objects, int components)
{
    public readonly SceneObject[] Objects = new SceneObject[objects];
    public readonly Component[] Components = new Component[components];
}

/// <summary>A value read from a file once, ready to be given to any number of objects.</summary>
abstract class Value
{
    public abstract object? Make(Copy copy);

    /// <summary>Whether it refers to something in the same template.</summary>
    public virtual bool IsReference => false;

    /// <summary>The files that the value will ask for.</summary>
    public virtual IEnumerable<(Type Kind, string Path, Scope Scope)> Content() => [];

    /// <summary>The same value with references moved to a copy of the nodes.</summary>
    public virtual Value Moved(Dictionary<object, object> to) => this;
}

/// <summary>A number, text, colour and the like.</summary>
sealed class PlainValue(object? value) : Value
{
    public override object? Make(Copy copy) => value;
}

/// <summary>Another file of content, loaded when it is first needed.</summary>
sealed class ContentValue(Scope scope, Type kind, string path) : Value
{
    object? loaded;
    bool hasLoaded;

    public override IEnumerable<(Type, string, Scope)> Content() => [(kind, path, scope)];

    public override object? Make(Copy copy)
    {
        if (hasLoaded) return loaded;
        hasLoaded = true;
        return loaded = scope.Load(kind, path);
    }
}

/// <summary>An object of the template, or one of its components.</summary>
sealed class ReferenceValue(ObjectNode node, Type kind, ComponentNode? component) : Value
{
    public override bool IsReference => true;

    public override object? Make(Copy copy)
    {
        if (component != null) return copy.Components[component.Index];
        var it = copy.Objects[node.Index];
        if (kind == typeof(SceneObject)) return it;
        foreach (var own in it.Components)
            if (kind.IsInstanceOfType(own)) return own;
        return null;
    }

    public override Value Moved(Dictionary<object, object> to) => new ReferenceValue(
        (ObjectNode)to.GetValueOrDefault(node, node), kind,
        component == null ? null : (ComponentNode)to.GetValueOrDefault(component, component));
}

/// <summary>A list or array, made anew for each copy.</summary>
sealed class ListValue(Type type, Type entryType, List<Value> entries) : Value
{
    public override bool IsReference => entries.Exists(entry => entry.IsReference);
    public override IEnumerable<(Type, string, Scope)> Content() => entries.SelectMany(entry => entry.Content());

    public override object? Make(Copy copy)
    {
        if (type.IsArray)
        {
            var array = Array.CreateInstance(entryType, entries.Count);
            for (int i = 0; i < entries.Count; i++) array.SetValue(entries[i].Make(copy), i);
            return array;
        }
        var list = (IList)Activator.CreateInstance(type)!;
        foreach (var entry in entries) list.Add(entry.Make(copy));
        return list;
    }

    public override Value Moved(Dictionary<object, object> to) =>
        IsReference ? new ListValue(type, entryType, entries.ConvertAll(entry => entry.Moved(to))) : this;
}

/// <summary>A data record, made anew for each copy.</summary>
sealed class RecordValue(Type type, List<(Member Member, Value Value)> members) : Value
{
    public override bool IsReference => members.Exists(entry => entry.Value.IsReference);
    public override IEnumerable<(Type, string, Scope)> Content() => members.SelectMany(entry => entry.Value.Content());

    public override object? Make(Copy copy)
    {
        object record = Activator.CreateInstance(type)!;
        foreach (var (member, value) in members) member.Set(record, value.Make(copy));
        (record as IFieldsRead)?.OnFieldsRead();
        return record;
    }

    public override Value Moved(Dictionary<object, object> to) =>
        IsReference ? new RecordValue(type, members.ConvertAll(entry => (entry.Member, entry.Value.Moved(to)))) : this;
}

/// <summary>A data class that hears when its last field has been read.</summary>
public interface IFieldsRead
{
    void OnFieldsRead();
}
