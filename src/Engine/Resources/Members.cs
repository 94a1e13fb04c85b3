using System.Collections.Concurrent;
using System.Reflection;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>The members of a class that templates may set, by name.</summary>
sealed class Members
{
    static readonly ConcurrentDictionary<Type, Members> Known = new();

    readonly Dictionary<string, Lazy<Member>> byName = new(StringComparer.Ordinal);
    readonly Dictionary<string, MemberInfo> signals = new(StringComparer.Ordinal);
    readonly List<string> names = [];
    Member[]? all;

    public static Members Of(Type type) => Known.GetOrAdd(type, static type => new(type));

    Members(Type type)
    {
        // What is inherited is taken from the base class: reflection would create it again for each class, and keep it.
        const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly;
        foreach (var field in type.GetFields(Declared)) Add(field, field.FieldType, CanSet(field));
        foreach (var property in type.GetProperties(Declared)) Add(property, property.PropertyType, CanSet(property));
        if (type.BaseType is { } parent && parent != typeof(object)) Inherit(Of(parent));
        if (type.IsDefined(typeof(ContentAttribute)))
            NeededChildren = [.. type.GetCustomAttributes<NeedsChildAttribute>().Select(child => child.Path)];
    }

    void Add(MemberInfo info, Type type, bool canSet)
    {
        if (IsSignal(type)) signals.TryAdd(info.Name, info);
        if (!canSet || IsSignal(type)) return;
        // Accessors are created on first use: most members are never set by a file.
        var member = new Lazy<Member>(() => Member.Of(info));
        if (info.IsDefined(typeof(ContentAttribute)))
        {
            if (info.IsDefined(typeof(CodeOnlyAttribute))) return;
            if (info.IsDefined(typeof(RequiredAttribute))) Required.Add(info.Name);
            foreach (var former in info.GetCustomAttributes<FormerNameAttribute>()) byName.TryAdd(former.Name, member);
        }
        if (byName.TryAdd(info.Name, member)) names.Add(info.Name);
    }

    void Inherit(Members from)
    {
        foreach (var (name, signal) in from.signals) signals.TryAdd(name, signal);
        foreach (var (name, member) in from.byName) byName.TryAdd(name, member);
        names.AddRange(from.names.Except(names));
        Required.AddRange(from.Required);
    }

    static bool IsSignal(Type type) => type == typeof(Signal) || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Signal<>);

    static bool CanSet(FieldInfo field) => !field.IsInitOnly && !field.FieldType.IsSubclassOf(typeof(Delegate));

    static bool CanSet(PropertyInfo property)
    {
        if (property.GetMethod is not { IsPublic: true } || property.GetIndexParameters().Length > 0) return false;
        if (property.PropertyType.IsSubclassOf(typeof(Delegate))) return false;
        if (property.SetMethod is { IsPublic: true }) return true;
        return property.PropertyType.IsGenericType && property.PropertyType.GetGenericTypeDefinition() == typeof(List<>);
    }

    /// <summary>All members; those that refer to objects come first, and fields before properties.</summary>
    public Member[] All => all ??=
        [.. names.Select(name => byName[name].Value).OrderBy(member => !member.IsReference).ThenBy(member => member.IsProperty)];
    public IEnumerable<string> Names => names;
    public IEnumerable<string> SignalNames => signals.Keys;
    public bool HasSignals => signals.Count > 0;
    /// <summary>Members that a template must set.</summary>
    public List<string> Required { get; } = [];
    /// <summary>Paths of child objects that the class looks up.</summary>
    public string[] NeededChildren { get; } = [];

    /// <summary>Whether it is a data class that templates write inline, so that each copy has its own instance.</summary>
    public bool IsRecord { get; set; }
    public static bool AreRecords(Type type) => Known.TryGetValue(type, out var members) && members.IsRecord;

    public Member? Find(string name) => byName.GetValueOrDefault(name)?.Value;
    public bool HasSignal(string name) => signals.ContainsKey(name);

    /// <summary>The type of the value that the signal is raised with, if any.</summary>
    public Type? SignalValue(string name) =>
        (signals[name] is PropertyInfo property ? property.PropertyType : ((FieldInfo)signals[name]).FieldType).GetGenericArguments()
            .FirstOrDefault();

    public ISignal? Signal(object target, string name) => signals.GetValueOrDefault(name) switch
    {
        PropertyInfo property => property.GetValue(target) as ISignal,
        FieldInfo field => field.GetValue(target) as ISignal,
        _ => null,
    };
}
