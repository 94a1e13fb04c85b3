using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>One public field or property that a template may set.</summary>
sealed class Member
{
    readonly FieldInfo? plain;
    readonly MethodInvoker? getter, setter;

    public Member(MemberInfo info)
    {
        (Info, Name) = (info, info.Name);
        plain = info as FieldInfo;
        if (info is PropertyInfo property)
        {
            Type = property.PropertyType;
            getter = MethodInvoker.Create(property.GetMethod!);
            setter = property.SetMethod is { IsPublic: true } set ? MethodInvoker.Create(set) : null;
        }
        else Type = plain!.FieldType;
        IsRequired = info.IsDefined(typeof(RequiredAttribute));
    }

    public MemberInfo Info { get; }
    public string Name { get; }
    public Type Type { get; }
    public bool IsRequired { get; }
    /// <summary>A list without a setter is filled in place.</summary>
    public bool IsFilled => plain == null && setter == null;

    public object? Get(object target) => plain != null ? plain.GetValue(target) : getter!.Invoke(target);

    public void Set(object target, object? value)
    {
        if (plain != null) plain.SetValue(target, value);
        else if (setter != null) setter.Invoke(target, value);
        else
        {
            var list = (IList)getter!.Invoke(target)!;
            list.Clear();
            foreach (object? entry in (IList)value!) list.Add(entry);
        }
    }
}

/// <summary>What templates may set of a class, by name.</summary>
sealed class Members
{
    static readonly ConcurrentDictionary<Type, Members> Known = new();

    readonly Dictionary<string, Member> byName = new(StringComparer.Ordinal);
    readonly Dictionary<string, MemberInfo> signals = new(StringComparer.Ordinal);

    public static Members Of(Type type) => Known.GetOrAdd(type, static type => new(type));

    Members(Type type)
    {
        const BindingFlags Public = BindingFlags.Instance | BindingFlags.Public;
        foreach (var info in type.GetMembers(Public))
        {
            if (info is not (FieldInfo { IsInitOnly: false } or PropertyInfo) || byName.ContainsKey(info.Name)) continue;
            var kind = info is PropertyInfo property ? property.PropertyType : ((FieldInfo)info).FieldType;
            if (IsSignal(kind)) signals.TryAdd(info.Name, info);
            if (info.IsDefined(typeof(CodeOnlyAttribute)) || !CanSet(info)) continue;
            var member = new Member(info);
            byName.Add(member.Name, member);
            All.Add(member);
            if (!info.IsDefined(typeof(FormerNameAttribute))) continue;
            foreach (var former in info.GetCustomAttributes<FormerNameAttribute>()) byName.TryAdd(former.Name, member);
        }
        foreach (var info in type.GetFields(Public))
            if (IsSignal(info.FieldType)) signals.TryAdd(info.Name, info);
    }

    static bool IsSignal(Type type) => type == typeof(Signal) || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Signal<>);

    static bool CanSet(MemberInfo info)
    {
        if (info is not PropertyInfo property) return true;
        if (property.GetIndexParameters().Length > 0 || property.GetMethod is not { IsPublic: true }) return false;
        if (property.SetMethod is { IsPublic: true }) return true;
        return property.PropertyType.IsGenericType && property.PropertyType.GetGenericTypeDefinition() == typeof(List<>);
    }

    /// <summary>Each member once, in the order of the class.</summary>
    public List<Member> All { get; } = [];
    public IEnumerable<string> SignalNames => signals.Keys;
    public bool HasSignals => signals.Count > 0;

    public Member? Find(string name) => byName.GetValueOrDefault(name);

    public object? Signal(object target, string name) => signals.GetValueOrDefault(name) switch
    {
        PropertyInfo property => property.GetValue(target),
        FieldInfo field => field.GetValue(target),
        _ => null,
    };

    public bool HasSignal(string name) => signals.ContainsKey(name);
}
