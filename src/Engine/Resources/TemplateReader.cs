using System.Numerics;
using System.Reflection;
using System.Xml;
using System.Xml.Linq;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Reads one template file into nodes and reports every error with its line.</summary>
sealed class TemplateReader(Scope scope, string file, Action<Spot, string> fault)
{
    /// <summary>Far more than any template of a game has.</summary>
    /// <remarks>Templates that use templates could otherwise fill the memory with a tiny file.</remarks>
    const int MostObjects = 20_000, MostLevels = 200;

    /// <summary>For each name the lower left and the upper right anchor.</summary>
    static readonly Dictionary<string, float[]> Anchors = new()
    {
        ["center"] = [0.5f, 0.5f, 0.5f, 0.5f], ["top"] = [0.5f, 1, 0.5f, 1], ["bottom"] = [0.5f, 0, 0.5f, 0],
        ["left"] = [0, 0.5f, 0, 0.5f], ["right"] = [1, 0.5f, 1, 0.5f],
        ["top-left"] = [0, 1, 0, 1], ["top-right"] = [1, 1, 1, 1], ["bottom-left"] = [0, 0, 0, 0], ["bottom-right"] = [1, 0, 1, 0],
        ["fill"] = [0, 0, 1, 1], ["fill-top"] = [0, 1, 1, 1], ["fill-bottom"] = [0, 0, 1, 0],
        ["fill-left"] = [0, 0, 0, 1], ["fill-right"] = [1, 0, 1, 1],
    };

    static readonly string[] ObjectAttributes =
        ["name", "id", "tag", "active", "layer", "at", "turn", "scale", "anchor", "pivot", "size", "inset", "drawn", "theme"];

    /// <summary>Both depend on anchor and size, whatever the order of the attributes.</summary>
    static readonly string[] ReadLast = ["pivot", "inset"];

    readonly Dictionary<string, object> ids = new(StringComparer.Ordinal);
    readonly List<Part> parts = [];
    Theme? theme;
    int objects;

    /// <summary>A component's element, or a parameter that sets a field of it; read when all objects and components exist.</summary>
    sealed record Part(XObject Source, ObjectNode Node, ComponentNode Component, Member? Field = null);

    public ObjectNode Read(XElement root, string name)
    {
        if (root.Attribute("theme") is { } named) theme = Try(named, () => FindTheme(named.Value));
        // They are read from here, not from the depth of the element: each may use the next one.
        foreach (var use in root.DescendantsAndSelf("Use")) LookFor(Text(use, "template"));
        var node = ReadObject(root, name);
        CheckLevels(root, node);
        ids["root"] = node;
        node.Ids = ids;
        // All objects and components exist before the first field is read, so that references may point forwards.
        foreach (var part in parts) ReadPart(part);
        foreach (var part in parts)
            if (part.Field == null) CheckNeeds(part.Node, part.Component);
        if (root.Element("Parameter") != null) node.Parameters = new(node.Parameters ?? [], StringComparer.Ordinal);
        foreach (var parameter in root.Elements("Parameter")) Try(parameter, () => Declare(parameter, node.Parameters!));
        return node;
    }

    /// <summary>Reads a file that holds a data class; null if it is an archive's and may not.</summary>
    public RecordValue? ReadData(XElement root, Type type) => Try(root, () => ReadRecord(root, type));

    RecordValue ReadRecord(XElement element, Type type)
    {
        if (!scope.Catalog.MayUse(type)) throw new FormatException($"archives may not use {type.Name}; take it out");
        Members.Of(type).IsRecord = true;
        return new(type, [.. ReadFields(element, type, false)]);
    }

    Theme FindTheme(string path) =>
        scope.Find(typeof(object), path) is { } data ? new(data) : throw new FormatException($"there is no theme '{path}'");

    Spot At(XObject it) => new(file, ((IXmlLineInfo)it).LineNumber);

    T? Try<T>(XObject it, Func<T> read)
    {
        try { return read(); }
        catch (Exception error) when (error is FormatException or OverflowException)
        {
            fault(At(it), error.Message);
            return default;
        }
    }

    static string Text(XElement element, string name) => (string?)element.Attribute(name) ?? "";

    ObjectNode ReadObject(XElement element, string name)
    {
        bool isUse = element.Name == "Use";
        var node = isUse && FindUsed(element) is { } used ? used.Root.Copy() : new ObjectNode();
        objects += isUse ? node.Count() : 1;
        if (objects > MostObjects) throw Stop(element, $"it has more than {MostObjects} objects.");
        if (!isUse || element.Parent == null) node.Name = name;
        if (isUse && element.Parent == null && node.Ids != null)
            foreach (var (id, it) in node.Ids) ids.TryAdd(id, it);
        ReadAttributes(element, node);
        ReadContents(element, node, isUse);
        if (isUse && element.HasElements) CheckLevels(element, node);
        return node;
    }

    /// <summary>Recursive methods walk the objects, and must not overflow the stack.</summary>
    void CheckLevels(XElement element, ObjectNode node)
    {
        if (node.Levels() > MostLevels) throw Stop(element, $"its objects lie more than {MostLevels} levels deep.");
    }

    /// <summary>Ends the reading of the whole file.</summary>
    static XmlException Stop(IXmlLineInfo element, string why) => new(why, null, element.LineNumber, element.LinePosition);

    Template? FindUsed(XElement element)
    {
        string path = Text(element, "template");
        if (path == "")
        {
            fault(At(element), "Use lacks 'template'");
            return null;
        }
        var found = LookFor(path);
        if (found == null)
            fault(At(element), scope.IsBeingRead(path) ? $"'{path}' uses itself in a circle" : scope.Missing(typeof(Template), path));
        else if (found.Lack is { } lack) fault(At(element), lack);
        return found;
    }

    /// <summary>Sample data has the same name as the template that it fills, which is in the parent catalogue.</summary>
    Template? LookFor(string path) => path == "" ? null
        : (Template?)(scope.IsBeingRead(path) ? scope.Catalog.FindBeyond(typeof(Template), path) : scope.Find(typeof(Template), path));

    void ReadContents(XElement element, ObjectNode node, bool alters)
    {
        // Each component of the used template can be changed once; a further element of its class adds another one.
        List<ComponentNode> brought = alters ? [.. node.Components] : [];
        foreach (var child in element.Elements())
        {
            string kind = child.Name.LocalName;
            if (kind is "Object" or "Use") node.Children.Add(ReadObject(child, "Object"));
            else if (kind == "Change") ReadChange(child, node, alters);
            else if (kind == "On") fault(At(child), "On stands inside the component whose event it hears");
            else if (kind != "Parameter") AddComponent(child, kind, node, brought);
            else if (element.Parent != null) fault(At(child), "Parameter stands directly in the root of its template");
        }
    }

    void ReadChange(XElement element, ObjectNode node, bool isInUse)
    {
        string id = Text(element, "id");
        if (!isInUse || node.Ids == null) fault(At(element), "Change stands inside a Use");
        else if (Reach(node.Ids, id) is ObjectNode changed)
        {
            ReadAttributes(element, changed);
            ReadContents(element, changed, true);
        }
        else fault(At(element), $"there is no object with the id '{id}' to change.{Suggest.From(id, node.Ids.Keys)}");
    }

    void AddComponent(XElement element, string kind, ObjectNode node, List<ComponentNode> brought)
    {
        if (FindComponent(element, kind) is not { } type) return;
        var component = brought.Find(own => type.IsAssignableFrom(own.Type));
        if (component == null) node.Components.Add(component = new(type, At(element)));
        else brought.Remove(component);
        if ((string?)element.Attribute("id") is { } id && Members.Of(type).Find("id") == null) AddId(element, id, component);
        parts.Add(new(element, node, component));
    }

    Type? FindComponent(XElement element, string name)
    {
        if (TypeIndex.Component(name) is { } type)
        {
            if (TypeIndex.Find(name, typeof(Component), type) is { } other)
                fault(At(element), $"'{name}' may be {type.FullName} or {other.FullName}");
            if (scope.Catalog.MayUse(type)) return type;
            fault(At(element), $"archives may not use {type.Name}; take it out");
            return null;
        }
        fault(At(element), $"there is no component '{name}'.{Suggest.From(name, TypeIndex.Names(typeof(Component)))}");
        return null;
    }

    void AddId(XElement element, string id, object it)
    {
        if (id == "root" || !ids.TryAdd(id, it)) fault(At(element), $"the id '{id}' is used twice");
    }

    void ReadAttributes(XElement element, ObjectNode node)
    {
        foreach (var attribute in element.Attributes())
        {
            string name = attribute.Name.LocalName;
            if (!ReadLast.Contains(name)) Try(attribute, () => ReadAttribute(attribute, name, node));
        }
        foreach (string name in ReadLast)
            if (element.Attribute(name) is { } attribute) Try(attribute, () => ReadAttribute(attribute, name, node));
    }

    bool ReadAttribute(XAttribute attribute, string name, ObjectNode node)
    {
        var element = attribute.Parent!;
        string text = theme != null && ObjectAttributes.Contains(name) ? theme.Fill(attribute.Value) : attribute.Value;
        ref var place = ref node.Place;
        switch (name)
        {
            case "name": node.Name = text; break;
            case "tag": node.Tag = text; break;
            case "active": node.IsActive = ValueReader.Flag(text); break;
            case "turn": place.Turn = ValueReader.Number(text); break;
            case "at": place.At = ValueReader.Vector3(text); break;
            case "size": (place.IsRect, place.Size) = (true, ValueReader.Vector2(text)); break;
            case "scale": place.Scale = ReadScale(text); break;
            case "anchor": ReadAnchor(text, ref place); break;
            case "pivot": place.Pivot = ValueReader.Vector2(text); break;
            case "inset": ReadInset(text, ref place); break;
            case "layer": node.Layer = ReadLayer(text); break;
            case "drawn" when text == "started": node.IsDrawnOnceStarted = true; break;
            case "drawn": throw new FormatException($"drawn is 'started' or not there, not '{text}'");
            case "id":
                if (element.Name != "Change") AddId(element, text, node);
                break;
            case "template" when element.Name == "Use": break;
            case "theme" when element.Parent == null: break;
            default:
                if (element.Name == "Use" && node.Ids == null) break;         // its template is missing, which is reported already
                if (node.Parameters?.GetValueOrDefault(name) is { } parameter) return SetParameter(attribute, parameter, node);
                var known = node.Parameters == null ? ObjectAttributes : ObjectAttributes.Concat(node.Parameters.Keys);
                throw new FormatException($"{element.Name.LocalName} has no '{name}'.{Suggest.From(name, known)}");
        }
        return true;
    }

    bool SetParameter(XAttribute attribute, Parameter parameter, ObjectNode node)
    {
        foreach (string id in parameter.Ids)
        {
            var target = (ObjectNode)Reach(node.Ids!, id)!;
            if (parameter.Component == null) ReadAttribute(attribute, parameter.Sets, target);
            else if (target.Components.Find(own => parameter.Component.IsAssignableFrom(own.Type)) is { } component)
                parts.Add(new(attribute, target, component, Members.Of(component.Type).Find(parameter.Sets)));
        }
        return true;
    }

    /// <summary>Reads a parameter of this template, whose objects and components are all there.</summary>
    bool Declare(XElement element, Dictionary<string, Parameter> parameters)
    {
        foreach (var attribute in element.Attributes())
            if (attribute.Name.LocalName is not ("name" or "sets" or "of"))
                throw new FormatException($"Parameter has no '{attribute.Name}'");
        string name = Text(element, "name"), sets = Text(element, "sets");
        if (name == "" || sets == "") throw new FormatException("Parameter needs 'name' and 'sets'");
        if (name == "template" || ObjectAttributes.Contains(name))
            throw new FormatException($"a parameter cannot be called '{name}', which says something else everywhere");

        Type? type = null;
        if (sets.Split('.') is [var component, var field])
        {
            type = FindComponent(element, component);
            if (type == null) return false;
            sets = field;
        }
        else if (sets is "name" or "id" || !ObjectAttributes.Contains(sets))
            throw new FormatException($"a parameter sets 'Component.Field', or an attribute such as 'active', not '{sets}'");

        string[] of = [.. ((string?)element.Attribute("of") ?? "#root").Split(';').Select(id => id.Trim().TrimStart('#'))];
        foreach (string id in of)
        {
            if (Reach(ids, id) is not ObjectNode target)
                throw new FormatException($"there is no object with the id '{id}'.{Suggest.From(id, ids.Keys)}");
            if (type == null) continue;
            if (target.Components.Find(own => type.IsAssignableFrom(own.Type)) is not { } found)
                throw new FormatException($"'#{id}' has no {type.Name}");
            if (Find(element, Members.Of(found.Type), found.Type, sets) == null) return false;
        }
        return parameters.TryAdd(name, new(of, type, sets)) ? true : throw new FormatException($"the parameter '{name}' is declared twice");
    }

    static int ReadLayer(string text)
    {
        int layer = int.TryParse(text, out int number) ? number : Layers.Find(text);
        return layer is >= 0 and < 32 ? layer : throw new FormatException($"there is no layer '{text}'.{Suggest.From(text, Layers.Names)}");
    }

    static Vector3 ReadScale(string text)
    {
        float[] parts = ValueReader.Numbers(text, 1, 3);
        return new(parts[0], parts.Length > 1 ? parts[1] : parts[0], parts.Length > 2 ? parts[2] : 1);
    }

    static void ReadAnchor(string text, ref Place place)
    {
        if (!Anchors.TryGetValue(text, out float[]? ends))
        {
            if (text.Any(char.IsLetter)) throw new FormatException($"there is no anchor '{text}'.{Suggest.From(text, Anchors.Keys)}");
            ends = ValueReader.Numbers(text, 4, 4);
        }
        (place.IsRect, place.AnchorMin, place.AnchorMax) = (true, new(ends[0], ends[1]), new(ends[2], ends[3]));
        place.Pivot = Anchors.ContainsKey(text) ? (place.AnchorMin + place.AnchorMax) / 2 : new(0.5f);
    }

    static void ReadInset(string text, ref Place place)
    {
        float[] far = ValueReader.Numbers(text, 4, 4);
        place.IsRect = true;
        place.Size = new(-far[0] - far[2], -far[1] - far[3]);
        if (place.Size.X < 0 && place.AnchorMin.X == place.AnchorMax.X || place.Size.Y < 0 && place.AnchorMin.Y == place.AnchorMax.Y)
            throw new FormatException("inset leaves nothing of it; it needs an anchor with two sides, such as 'fill'");
        place.At = new(new Vector2(far[0], far[1]) + place.Size * place.Pivot, place.At.Z);
    }

    void ReadPart(Part part)
    {
        if (part.Field == null) ReadComponent((XElement)part.Source, part.Node, part.Component);
        else if (ReadField((XAttribute)part.Source, part.Field) is { } field) part.Component.Set(field);
    }

    void ReadComponent(XElement element, ObjectNode node, ComponentNode component)
    {
        foreach (var field in ReadFields(element, component.Type, true)) component.Set(field);
        foreach (var on in element.Elements("On"))
            if (ReadListener(on, node, component.Type) is { } listener) component.Listeners.Add(listener);
    }

    void CheckNeeds(ObjectNode node, ComponentNode component)
    {
        var members = Members.Of(component.Type);
        foreach (string name in members.Required)
            if (!component.Fields.Exists(field => field.Member.Name == name)) fault(component.At, $"{component.Type.Name} needs '{name}'");
        foreach (string path in members.NeededChildren)
            if (!node.Has(path)) fault(component.At, $"{component.Type.Name} needs a child '{path}'");
    }

    List<FieldNode> ReadFields(XElement element, Type type, bool isComponent)
    {
        var members = Members.Of(type);
        var fields = new List<FieldNode>();
        foreach (var attribute in element.Attributes())
        {
            string name = attribute.Name.LocalName;
            if (attribute.IsNamespaceDeclaration || isComponent && name == "id" && members.Find(name) == null) continue;
            if (Find(attribute, members, type, name) is { } member && ReadField(attribute, member) is { } field) fields.Add(field);
        }
        foreach (var child in element.Elements())
        {
            if (isComponent && child.Name == "On") continue;
            if (Find(child, members, type, child.Name.LocalName) is { } member
                && Try(child, () => ReadElement(child, member.Type)) is { } value)
                fields.Add(new(member, value, At(child)));
        }
        return fields;
    }

    FieldNode? ReadField(XAttribute attribute, Member member) =>
        Try(attribute, () => ReadText(attribute, attribute.Value, member.Type)) is { } value ? new(member, value, At(attribute)) : null;

    Member? Find(XObject it, Members members, Type type, string name)
    {
        if (members.Find(name) is { } member) return member;
        fault(At(it), $"{type.Name} has no field '{name}'.{Suggest.From(name, members.Names)}");
        return null;
    }

    /// <summary>For types with several implicit conversions: the first source type that can read the text is used.</summary>
    Value ReadAsEither(XObject it, string text, Type type)
    {
        foreach (var conversion in type.GetMethods(BindingFlags.Static | BindingFlags.Public))
        {
            if (conversion.Name != "op_Implicit" || conversion.ReturnType != type) continue;
            try { return new ConvertedValue(ReadText(it, text, conversion.GetParameters()[0].ParameterType), conversion); }
            catch (FormatException) { }
        }
        throw new FormatException($"'{text}' is no {type.Name}");
    }

    Value ReadText(XObject it, string text, Type type)
    {
        if (theme != null && type != typeof(string) && text.Contains('{'))
        {
            if (theme.Whole(text) is { } value && type.IsInstanceOfType(value)) return new PlainValue(value);
            text = theme.Fill(text);
        }
        if (text.StartsWith('#') && Member.IsSceneKind(type)) return ReadReference(text, type);
        if (ValueReader.TryRead(text, type, out object? plain)) return new PlainValue(plain);
        if (ValueReader.EntryType(type) is { } entry)
        {
            string[] parts = text.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
            return new ListValue(type, entry, [.. parts.Select(part => ReadText(it, part, entry))]);
        }
        if (text == "") return new PlainValue(type.IsValueType ? Activator.CreateInstance(type) : null);
        if (type.IsValueType) return ReadAsEither(it, text, type);
        if (Member.IsSceneKind(type)) throw new FormatException($"'{text}' is no reference: it must begin with #");
        return new ContentValue(scope, type, text, At(it));
    }

    Value ReadElement(XElement element, Type type)
    {
        if (type == typeof(string)) return new PlainValue(element.Value.Trim());
        if (!element.HasElements && !element.HasAttributes) return ReadText(element, element.Value.Trim(), type);
        if (ValueReader.EntryType(type) is { } entry)
            return new ListValue(type, entry,
                [.. element.Elements().Select(child => Try(child, () => ReadEntry(child, entry))).OfType<Value>()]);
        if (ValueReader.Holds(type) || Member.IsSceneKind(type))
            throw new FormatException($"{element.Name.LocalName} is written as text, not with elements");
        // A single child element with a class name is the record; anything else are the record's fields.
        var only = element.HasAttributes || element.Elements().Count() != 1 ? null : element.Elements().First();
        return only != null && Members.Of(type).Find(only.Name.LocalName) == null ? ReadEntry(only, type) : ReadRecord(element, type);
    }

    Value ReadEntry(XElement element, Type type)
    {
        string name = element.Name.LocalName;
        if (!ValueReader.Holds(type) && !Member.IsSceneKind(type))
        {
            if (TypeIndex.Find(name, type) is { } record) return ReadRecord(element, record);
            if (element.HasElements || element.HasAttributes || element.Value == "")
                throw new FormatException($"there is no {type.Name} '{name}'.{Suggest.From(name, TypeIndex.Names(type))}");
        }
        return ReadElement(element, type);
    }

    Value ReadReference(string text, Type type)
    {
        string id = text[1..];
        object target = Reach(ids, id) ?? throw new FormatException($"there is nothing with the id '{id}'.{Suggest.From(id, ids.Keys)}");
        if (target is ComponentNode component)
            return type.IsAssignableFrom(component.Type) ? new ReferenceValue(null, type, component)
                : throw new FormatException($"'{text}' is a {component.Type.Name}, not a {type.Name}");
        var node = (ObjectNode)target;
        bool fits = type == typeof(SceneObject) || type.IsAssignableFrom(node.Place.IsRect ? typeof(Ui.UiRect) : typeof(Transform))
            || node.Components.Exists(own => type.IsAssignableFrom(own.Type));
        return fits ? new ReferenceValue(node, type, null) : throw new FormatException($"'{text}' has no {type.Name}");
    }

    /// <summary>Resolves an id; a slash leads into a used template.</summary>
    static object? Reach(Dictionary<string, object> ids, string path)
    {
        string[] steps = path.Split('/');
        foreach (string step in steps.AsSpan(0, steps.Length - 1))
        {
            if (ids.GetValueOrDefault(step) is not ObjectNode { Ids: { } inner }) return null;
            ids = inner;
        }
        return ids.GetValueOrDefault(steps[^1]);
    }

    ListenerNode? ReadListener(XElement element, ObjectNode node, Type sender)
    {
        return Try(element, () =>
        {
            foreach (var attribute in element.Attributes())
                if (attribute.Name.LocalName is not ("event" or "call" or "to" or "arg" or "on"))
                    throw new FormatException($"On has no '{attribute.Name}'");
            string name = Text(element, "event"), call = Text(element, "call"), to = Text(element, "to").TrimStart('#');
            var members = Members.Of(sender);
            if (!members.HasSignal(name))
                throw new FormatException($"{sender.Name} has no event '{name}'.{Suggest.From(name, members.SignalNames)}");
            if ((to == "" ? node : Reach(ids, to)) is not ObjectNode owner)
                throw new FormatException($"there is no object with the id '{to}'.{Suggest.From(to, ids.Keys)}");

            int dot = call.IndexOf('.');
            if (dot < 0) throw new FormatException($"call is 'Class.Method', not '{call}'");
            if (FindComponent(element, call[..dot]) is not { } type) return null;
            if (!owner.Components.Exists(own => type.IsAssignableFrom(own.Type)))
                throw new FormatException($"{(to == "" ? "this object" : $"'#{to}'")} has no {type.Name}");
            string called = call[(dot + 1)..];
            var method = BoundMethod.Find(type, called) ?? throw new FormatException(
                $"{type.Name} has no bindable method '{called}'.{Suggest.From(called, BoundMethod.Names(type))}");
            bool isOn = element.Attribute("on") is not { } on || ValueReader.Flag(on.Value);
            return new ListenerNode(name, owner, type, method, ReadArguments(element, call, method, members.SignalValue(name)), isOn);
        });
    }

    Value[]? ReadArguments(XElement element, string call, BoundMethod method, Type? sent)
    {
        string? text = (string?)element.Attribute("arg");
        var types = method.Types;
        if (text == null && (types.Length == 0 || types.Length == 1 && sent != null && Fits(sent, types[0]))) return null;
        string[] parts = text == null ? [] : types.Length > 1 ? text.Split(';') : [text];
        if (parts.Length != types.Length) throw new FormatException($"{call} takes {types.Length} arguments, not {parts.Length}");
        return [.. parts.Select((part, at) => ReadText(element, part, types[at]))];
    }

    static bool Fits(Type value, Type parameter) =>
        parameter.IsAssignableFrom(value)
            || value.IsAssignableTo(typeof(IConvertible)) && parameter.IsAssignableTo(typeof(IConvertible)) && !parameter.IsEnum;
}
