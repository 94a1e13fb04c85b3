using System.Collections;
using System.Reflection;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>One public field or property that a template may set.</summary>
abstract class Member(MemberInfo info, Type type)
{
    public string Name { get; } = info.Name;
    public Type Type { get; } = type;
    /// <summary>Whether clones can take over the value unchanged: it contains no list and no reference to the scene.</summary>
    public bool IsPlain { get; } = type.IsValueType || type == typeof(string);
    /// <summary>Whether it refers to objects or components; these members are set before all others.</summary>
    public bool IsReference { get; } = IsSceneKind(type) || ValueReader.EntryType(type) is { } entry && IsSceneKind(entry);

    public bool IsProperty { get; } = info is PropertyInfo;

    public abstract object? Get(object target);
    public abstract void Set(object target, object? value);
    public abstract void Copy(object from, object into);

    public static bool IsSceneKind(Type type) =>
        type == typeof(SceneObject) || typeof(Component).IsAssignableFrom(type) || type.IsInterface;

    public static Member Of(MemberInfo info)
    {
        if (info is FieldInfo field) return new FieldMember(field);
        var property = (PropertyInfo)info;
        if (property.SetMethod is not { IsPublic: true }) return new ListMember(property);
        return (Member)Activator.CreateInstance(typeof(PropertyMember<,>).MakeGenericType(property.DeclaringType!, property.PropertyType),
            property)!;
    }

    sealed class FieldMember(FieldInfo field) : Member(field, field.FieldType)
    {
        public override object? Get(object target) => field.GetValue(target);
        public override void Set(object target, object? value) => field.SetValue(target, value);
        public override void Copy(object from, object into) => field.SetValue(into, field.GetValue(from));
    }

    sealed class PropertyMember<TOwner, TValue>(PropertyInfo property) : Member(property, typeof(TValue)) where TOwner : class
    {
        readonly Func<TOwner, TValue> getter = property.GetMethod!.CreateDelegate<Func<TOwner, TValue>>();
        readonly Action<TOwner, TValue> setter = property.SetMethod!.CreateDelegate<Action<TOwner, TValue>>();

        public override object? Get(object target) => getter((TOwner)target);
        public override void Set(object target, object? value) => setter((TOwner)target, (TValue)value!);
        public override void Copy(object from, object into) => setter((TOwner)into, getter((TOwner)from));
    }

    /// <summary>A list without a setter: its entries are added to the existing one.</summary>
    sealed class ListMember(PropertyInfo property) : Member(property, property.PropertyType)
    {
        public override object? Get(object target) => property.GetValue(target);
        public override void Copy(object from, object into) => Set(into, Get(from));

        public override void Set(object target, object? value)
        {
            var list = (IList)property.GetValue(target)!;
            list.Clear();
            if (value == null) return;
            foreach (object? entry in (IList)value) list.Add(entry);
        }
    }
}
