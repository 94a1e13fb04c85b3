using System.Numerics;
using System.Xml;
using System.Xml.Linq;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Reads one file into nodes, and tells of every fault with its line.</summary>
sealed class TemplateReader(Scope scope, Action<int, string> fault)
{
    static readonly Dictionary<string, (Vector2 Min, Vector2 Max)> Anchors = new()
    {
        ["center"] = (new(0.5f), new(0.5f)), ["top"] = (new(0.5f, 1), new(0.5f, 1)), ["bottom"] = (new(0.5f, 0), new(0.5f, 0)),
        ["left"] = (new(0, 0.5f), new(0, 0.5f)), ["right"] = (new(1, 0.5f), new(1, 0.5f)),
        ["top-left"] = (new(0, 1), new(0, 1)), ["top-right"] = (new(1), new(1)),
        ["bottom-left"] = (new(0), new(0)), ["bottom-right"] = (new(1, 0), new(1, 0)),
        ["fill"] = (new(0), new(1)), ["fill-top"] = (new(0, 1), new(1)), ["fill-bottom"] = (new(0), new(1, 0)),
        ["fill-left"] = (new(0), new(0, 1)), ["fill-right"] = (new(1, 0), new(1)),
    };

    readonly Dictionary<string, object> ids = new(StringComparer.Ordinal);
    readonly List<(XElement Element, ObjectNode Node, ComponentNode Component)> parts = [];

    public ObjectNode Read(XElement root, string name)
    {
        var node = ReadObject(root, name);
        ids["root"] = node;
        node.Ids = ids;
        // Every object and component stands before the first field is read, so references may point forwards.
        foreach (var (element, owner, component) in parts) ReadComponent(element, owner, component);
        return node;
    }

    /// <summary>Reads the fields of a data class from an element.</summary>
    public RecordValue ReadRecord(XElement element, Type type) => new(type, ReadFields(element, type, null));

    static int Line(XObject at) => ((IXmlLineInfo)at).LineNumber;

    void Try(XObject at, Action read)
    {
        try { read(); }
        catch (Exception error) when (error is FormatException or OverflowException) { fault(Line(at), error.Message); }
    }

    ObjectNode ReadObject(XElement element, string name)
    {
        ObjectNode node;
        if (element.Name == "Use")
        {
            string path = (string?)element.Attribute("template") ?? "";
            if (path == "") fault(Line(element), "Use lacks 'template'");
            var used = path == "" ? null : (Template?)scope.Load(typeof(Template), path);
            if (used == null && path != "") fault(Line(element), $"there is no template '{path}'");
            node = used?.Root.Copy() ?? new ObjectNode();
            if (element.Parent == null)
            {
                node.Name = name;
                if (node.Ids != null)
                    foreach (var (id, it) in node.Ids) ids.TryAdd(id, it);
            }
        }
        else node = new ObjectNode { Name = name };
        node.Line = Line(element);
        ReadAttributes(element, node);
        ReadContents(element, node, element.Name == "Use" ? node : null);
        return node;
    }

    void ReadContents(XElement element, ObjectNode node, ObjectNode? used)
    {
        foreach (var child in element.Elements())
        {
            string kind = child.Name.LocalName;
            if (kind is "Object" or "Use") node.Children.Add(ReadObject(child, kind == "Use" ? FileName((string?)child.Attribute("template")) : "Object"));
            else if (kind == "Change")
            {
                string id = (string?)child.Attribute("id") ?? "";
                if (used?.Ids == null || Reach(used.Ids, id) is not ObjectNode changed)
                {
                    fault(Line(child), $"there is nothing with the id '{id}' to change.{Suggest.From(id, used?.Ids?.Keys ?? (IEnumerable<string>)[])}");
                    continue;
                }
                ReadAttributes(child, changed);
                ReadContents(child, changed, changed.Ids == null ? null : changed);
            }
            else AddComponent(child, kind, node, used != null || element.Name == "Change");
        }
    }

    static string FileName(string? path) => path == null ? "" : path[(path.LastIndexOf('/') + 1)..];

    void AddComponent(XElement element, string kind, ObjectNode node, bool alters)
    {
        if (TypeIndex.Component(kind) is not { } type)
        {
            fault(Line(element), $"there is no component '{kind}'.{Suggest.From(kind, TypeIndex.Names(typeof(Component)))}");
            return;
        }
        var component = alters ? node.Components.Find(own => type.IsAssignableFrom(own.Type)) : null;
        if (component == null) node.Components.Add(component = new ComponentNode(type) { Line = Line(element) });
        if ((string?)element.Attribute("id") is { } id) AddId(element, id, component);
        parts.Add((element, node, component));
    }

    void AddId(XElement element, string id, object it)
    {
        if (id == "root" || !ids.TryAdd(id, it)) fault(Line(element), $"the id '{id}' is used twice");
    }

    void ReadAttributes(XElement element, ObjectNode node)
    {
        ref var place = ref node.Place;
        string? pivot = null, inset = null;
        foreach (var attribute in element.Attributes())
        {
            string text = attribute.Value;
            try
            {
                switch (attribute.Name.LocalName)
                {
                    case "name": node.Name = text; break;
                    case "template" when element.Name == "Use": break;
                    case "id" when element.Name == "Change": break;
                    case "id": AddId(element, text, node); break;
                    case "tag": node.Tag = text; break;
                    case "active": node.IsActive = Flag(text); break;
                    case "drawn":
                        if (text != "started") throw new FormatException($"drawn is 'started' or not there, not '{text}'");
                        node.IsDrawnOnceStarted = true;
                        break;
                    case "layer":
                        node.Layer = int.TryParse(text, out int layer) ? layer : Layers.Find(text);
                        if (node.Layer is < 0 or > 31) throw new FormatException($"there is no layer '{text}'.{Suggest.From(text, Layers.Names)}");
                        break;
                    case "at": place.At = ValueReader.Numbers(text, 2, 3) is var at ? new(at[0], at[1], at.Length > 2 ? at[2] : 0) : default; break;
                    case "turn": place.Turn = ValueReader.Number(text); break;
                    case "scale":
                        var scale = ValueReader.Numbers(text, 1, 3);
                        place.Scale = new(scale[0], scale.Length > 1 ? scale[1] : scale[0], scale.Length > 2 ? scale[2] : 1);
                        break;
                    case "anchor":
                        place.IsRect = true;
                        if (Anchors.TryGetValue(text, out var anchor))
                        {
                            (place.AnchorMin, place.AnchorMax) = anchor;
                            place.Pivot = (anchor.Min + anchor.Max) / 2;
                        }
                        else if (char.IsLetter(text.FirstOrDefault())) throw new FormatException($"there is no anchor '{text}'.{Suggest.From(text, Anchors.Keys)}");
                        else
                        {
                            var ends = ValueReader.Numbers(text, 4, 4);
                            (place.AnchorMin, place.AnchorMax, place.Pivot) = (new(ends[0], ends[1]), new(ends[2], ends[3]), new(0.5f));
                        }
                        break;
                    case "size": (place.IsRect, place.Size) = (true, ValueReader.Numbers(text, 2, 2) is var size ? new(size[0], size[1]) : default); break;
                    case "pivot": pivot = text; break;
                    case "inset": inset = text; break;
                    default: throw new FormatException($"an object has no '{attribute.Name}'");
                }
            }
            catch (FormatException error) { fault(Line(attribute), error.Message); }
        }
        if (pivot != null) Try(element, () => node.Place.Pivot = ValueReader.Numbers(pivot, 2, 2) is var at ? new(at[0], at[1]) : default);
        if (inset != null) Try(element, () =>
        {
            var far = ValueReader.Numbers(inset, 4, 4);
            ref var inner = ref node.Place;
            inner.IsRect = true;
            inner.Size = new(-far[0] - far[2], -far[1] - far[3]);
            inner.At = new(new Vector2(far[0], far[1]) + inner.Size * inner.Pivot, inner.At.Z);
        });
    }

    static bool Flag(string text) => ValueReader.TryRead(text, typeof(bool), out object? value) && (bool)value!;

    void ReadComponent(XElement element, ObjectNode node, ComponentNode component)
    {
        foreach (var (member, value) in ReadFields(element, component.Type, node)) component.Set(member, value);
        foreach (var on in element.Elements("On"))
            if (ReadListener(on, node, component) is { } listener) component.Listeners.Add(listener);
    }

    List<(Member, Value)> ReadFields(XElement element, Type type, ObjectNode? owner)
    {
        var members = Members.Of(type);
        var fields = new List<(Member, Value)>();
        foreach (var attribute in element.Attributes())
        {
            string name = attribute.Name.LocalName;
            if (attribute.IsNamespaceDeclaration || name == "id" && owner != null && members.Find(name) == null) continue;
            if (Find(attribute, members, type, name) is { } member)
                Try(attribute, () => fields.Add((member, ReadText(attribute.Value, member.Type))));
        }
        foreach (var child in element.Elements())
        {
            if (child.Name == "On" && owner != null) continue;
            if (Find(child, members, type, child.Name.LocalName) is { } member)
                Try(child, () => fields.Add((member, ReadElement(child, member.Type))));
        }
        return fields;
    }

    Member? Find(XObject at, Members members, Type type, string name)
    {
        if (members.Find(name) is { } member) return member;
        fault(Line(at), $"{type.Name} has no field '{name}'.{Suggest.From(name, members.All.Select(known => known.Name))}");
        return null;
    }

    Value ReadText(string text, Type type)
    {
        if (text.StartsWith('#') && IsReference(type)) return ReadReference(text, type);
        if (ValueReader.TryRead(text, type, out object? plain)) return new PlainValue(plain);
        if (ValueReader.EntryType(type) is { } entry)
            return new ListValue(type, entry, [.. text.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries).Select(part => ReadText(part, entry))]);
        if (text == "") return new PlainValue(null);
        if (IsReference(type)) throw new FormatException($"'{text}' is no reference: it must begin with #");
        return new ContentValue(scope, type, text);
    }

    static bool IsReference(Type type) => type == typeof(SceneObject) || typeof(Component).IsAssignableFrom(type) || type.IsInterface;

    Value ReadElement(XElement element, Type type)
    {
        if (ValueReader.EntryType(type) is { } entry)
        {
            if (!element.HasElements) return ReadText(element.Value.Trim(), type);
            var entries = new List<Value>();
            foreach (var child in element.Elements()) Try(child, () => entries.Add(ReadEntry(child, entry)));
            return new ListValue(type, entry, entries);
        }
        if (type == typeof(string) || !element.HasElements && !element.HasAttributes) return ReadText(type == typeof(string) ? element.Value : element.Value.Trim(), type);
        return element.HasAttributes || element.Elements().Count() != 1 ? ReadRecord(element, type) : ReadEntry(element.Elements().First(), type);
    }

    Value ReadEntry(XElement element, Type type)
    {
        string name = element.Name.LocalName;
        if (TypeIndex.Find(name, type) is { } record && record != typeof(string) && !IsReference(type)) return new RecordValue(record, ReadFields(element, record, null));
        if (!element.HasElements && !element.HasAttributes) return ReadText(element.Value.Trim(), type);
        throw new FormatException($"there is no {type.Name} '{name}'.{Suggest.From(name, TypeIndex.Names(type))}");
    }

    Value ReadReference(string text, Type type)
    {
        object target = Reach(ids, text[1..]) ?? throw new FormatException($"there is nothing with the id '{text[1..]}'.{Suggest.From(text[1..], ids.Keys)}");
        if (target is ComponentNode component)
        {
            if (!type.IsAssignableFrom(component.Type)) throw new FormatException($"'{text}' is a {component.Type.Name}, not a {type.Name}");
            return new ReferenceValue(null!, type, component);
        }
        var node = (ObjectNode)target;
        bool fits = type == typeof(SceneObject) || type.IsAssignableFrom(node.Place.IsRect ? typeof(Ui.UiRect) : typeof(Transform))
            || node.Components.Exists(own => type.IsAssignableFrom(own.Type));
        return fits ? new ReferenceValue(node, type, null) : throw new FormatException($"'{text}' has no {type.Name}");
    }

    /// <summary>What an id names; a slash reaches into the copy of a used template.</summary>
    static object? Reach(Dictionary<string, object> ids, string path)
    {
        int slash = path.IndexOf('/');
        if (slash < 0) return ids.GetValueOrDefault(path);
        return ids.GetValueOrDefault(path[..slash]) is ObjectNode { Ids: { } inner } ? Reach(inner, path[(slash + 1)..]) : null;
    }

    ListenerNode? ReadListener(XElement element, ObjectNode node, ComponentNode component)
    {
        string Attribute(string name) => (string?)element.Attribute(name) ?? "";
        string name = Attribute("event"), call = Attribute("call"), to = Attribute("to");
        foreach (var attribute in element.Attributes())
            if (attribute.Name.LocalName is not ("event" or "call" or "to" or "arg" or "on")) fault(Line(attribute), $"On has no '{attribute.Name}'");
        var members = Members.Of(component.Type);
        if (!members.HasSignal(name))
        {
            fault(Line(element), $"{component.Type.Name} has no event '{name}'.{Suggest.From(name, members.SignalNames)}");
            return null;
        }
        object? target = to == "" ? node : Reach(ids, to.TrimStart('#'));
        if (target is not ObjectNode owner)
        {
            fault(Line(element), $"there is no object with the id '{to.TrimStart('#')}'.{Suggest.From(to.TrimStart('#'), ids.Keys)}");
            return null;
        }
        int dot = call.IndexOf('.');
        string typeName = dot < 0 ? "" : call[..dot], methodName = call[(dot + 1)..];
        if (TypeIndex.Component(typeName) is not { } type)
        {
            fault(Line(element), $"there is no component '{typeName}'.{Suggest.From(typeName, TypeIndex.Names(typeof(Component)))}");
            return null;
        }
        if (!owner.Components.Exists(own => type.IsAssignableFrom(own.Type)))
        {
            fault(Line(element), $"'{(to == "" ? owner.Name : to)}' has no {typeName}");
            return null;
        }
        if (BoundMethod.Find(type, methodName) is not { } method)
        {
            fault(Line(element), $"{typeName} has no bindable method '{methodName}'.{Suggest.From(methodName, BoundMethod.Names(type))}");
            return null;
        }
        object?[]? arguments = null;
        if ((string?)element.Attribute("arg") is { } arg)
        {
            string[] texts = method.Types.Length > 1 ? arg.Split(';') : [arg];
            if (texts.Length != method.Types.Length)
            {
                fault(Line(element), $"{call} takes {method.Types.Length} arguments, not {texts.Length}");
                return null;
            }
            arguments = new object?[texts.Length];
            for (int i = 0; i < texts.Length; i++)
            {
                int at = i;
                Try(element, () =>
                {
                    if (!ValueReader.TryRead(texts[at], method.Types[at], out arguments[at])) arguments[at] = scope.Load(method.Types[at], texts[at]);
                });
            }
        }
        else if (method.Types.Length > 1)
        {
            fault(Line(element), $"{call} takes {method.Types.Length} arguments");
            return null;
        }
        bool isOn = element.Attribute("on") is not { } on || Flag(on.Value);
        return new(name, owner, type, method, arguments, isOn);
    }
}
