using System.Collections;
using System.Reflection;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>The objects and components of one instance, in the order of the template.</summary>
sealed class Copy(int objects, int components)
{
    public Template.Origin? Origin { get; init; }
    public readonly SceneObject[] Objects = new SceneObject[objects];
    public readonly Component[] Components = new Component[components];
}

/// <summary>A value parsed from a file once, which can be assigned to any number of objects.</summary>
abstract class Value
{
    public abstract object? Make(Copy copy);

    /// <summary>Whether it refers to an object of the same template.</summary>
    public virtual bool IsReference => false;

    /// <summary>The other files that the value loads when it is first used.</summary>
    public virtual IEnumerable<ContentValue> Content => [];

    /// <summary>The same value, with templates as archives get them.</summary>
    public virtual Value ForArchives() => this;

    /// <summary>The same value for a copy of the nodes.</summary>
    public virtual Value Moved(Dictionary<object, object> to) => this;
}

/// <summary>A number, text, colour and the like.</summary>
sealed class PlainValue(object? value) : Value
{
    public override object? Make(Copy copy) => value;
}

/// <summary>Another file of content, loaded when it is first needed.</summary>
class ContentValue(Scope? scope, Type kind, string path, Spot at) : Value
{
    // Released once loaded, so that a template that is kept does not keep the rest of its archive in memory.
    volatile Scope? scope = scope;
    object? loaded;

    public override IEnumerable<ContentValue> Content => [this];
    public override object? Make(Copy copy) => Load(Log.Error);

    public override Value ForArchives() => kind == typeof(Template) ? new ArchiveTemplateValue(this, at) : this;

    public virtual object? Load(Action<string> fault)
    {
        if (scope is not { } place) return loaded;
        object? found = place.Find(kind, path);
        if (found == null) fault($"{at}: {place.Missing(kind, path)}");
        else if (found is Template { Lack: { } lack }) fault($"{at}: {lack}");
        (loaded, scope) = (found, null);
        return found;
    }
}

/// <summary>A template that a built-in one names, as archives get it.</summary>
sealed class ArchiveTemplateValue(ContentValue original, Spot at) : ContentValue(null, typeof(Template), "", at)
{
    readonly Spot at = at;
    bool isTold;

    public override Value ForArchives() => this;

    public override object? Load(Action<string> fault)
    {
        var template = ((Template?)original.Load(fault))?.ForArchives;
        if (!isTold && template?.Lack is { } lack) fault($"{at}: {lack}");
        isTold = true;
        return template;
    }
}

/// <summary>A value with an implicit conversion to the member's type.</summary>
sealed class ConvertedValue(Value inner, MethodInfo conversion) : Value
{
    object? made;

    public override IEnumerable<ContentValue> Content => inner.Content;
    public override object? Make(Copy copy) => made ??= conversion.Invoke(null, [inner.Make(copy)]);
}

/// <summary>A reference to an object of the template, or to one of its components.</summary>
sealed class ReferenceValue(ObjectNode? node, Type kind, ComponentNode? component) : Value
{
    public override bool IsReference => true;

    public override object? Make(Copy copy)
    {
        if (component != null) return component.IsLeftOut ? null : copy.Components[component.Index];
        if (node == null) return null;
        var it = copy.Objects[node.Index];
        if (kind == typeof(SceneObject)) return it;
        foreach (var own in it.Components)
            if (kind.IsInstanceOfType(own)) return own;
        return null;
    }

    public override Value Moved(Dictionary<object, object> to) => new ReferenceValue(
        node == null ? null : (ObjectNode?)to.GetValueOrDefault(node), kind,
        component == null ? null : (ComponentNode?)to.GetValueOrDefault(component));
}

/// <summary>A list or array; each instance gets its own.</summary>
sealed class ListValue(Type type, Type entryType, Value[] entries) : Value
{
    public override bool IsReference { get; } = Array.Exists(entries, static entry => entry.IsReference);
    public override IEnumerable<ContentValue> Content => entries.SelectMany(entry => entry.Content);

    public override object Make(Copy copy)
    {
        if (type.IsArray)
        {
            var array = Array.CreateInstance(entryType, entries.Length);
            for (int i = 0; i < entries.Length; i++) array.SetValue(entries[i].Make(copy), i);
            return array;
        }
        var list = (IList)Activator.CreateInstance(type)!;
        foreach (var entry in entries) list.Add(entry.Make(copy));
        return list;
    }

    public override Value ForArchives() => new ListValue(type, entryType, Array.ConvertAll(entries, static entry => entry.ForArchives()));

    public override Value Moved(Dictionary<object, object> to) =>
        IsReference ? new ListValue(type, entryType, Array.ConvertAll(entries, entry => entry.Moved(to))) : this;
}

/// <summary>A data record; each instance gets its own.</summary>
sealed class RecordValue(Type type, FieldNode[] fields) : Value
{
    public override bool IsReference { get; } = Array.Exists(fields, static field => field.Value.IsReference);
    public override IEnumerable<ContentValue> Content => fields.SelectMany(entry => entry.Value.Content);

    public override object Make(Copy copy)
    {
        object record = Activator.CreateInstance(type)!;
        foreach (var (member, value, at) in fields)
            try { member.Set(record, value.Make(copy)); }
            catch (Exception error) { Host.Report(null, $"{at}, {member.Name}", error); }
        (record as IFieldsRead)?.OnFieldsRead();
        return record;
    }

    public override Value ForArchives() =>
        new RecordValue(type, Array.ConvertAll(fields, static field => field with { Value = field.Value.ForArchives() }));

    public override Value Moved(Dictionary<object, object> to) =>
        IsReference ? new RecordValue(type, Array.ConvertAll(fields, field => field with { Value = field.Value.Moved(to) })) : this;
}

/// <summary>A data class that is notified when all its fields have been read.</summary>
public interface IFieldsRead
{
    void OnFieldsRead();
}
