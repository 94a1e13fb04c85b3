/*
 * Turns a type and a member name into delegates that read and write the member, emitting IL so
 * that later accesses need no reflection. Of looks the pair up in a shared cache; on a miss, Find
 * resolves the name through Look and the constructor builds the delegates. Numeric members get
 * Read and Write over float, others get Get and Set over object, so a caller must check which pair
 * is present. TypeOf uses the same name lookup but emits nothing.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Emit;
using Everglow.Engine.Core;

namespace Everglow.Engine.Animation;

/// <summary>Reads and writes one field or property of a class, such as "Size" or "Color.A", as fast as compiled code.</summary>
sealed class Member
{
    /// <summary>
    /// A failed lookup is stored as null, so a wrong name is not searched for again.
    /// </summary>
    static readonly ConcurrentDictionary<(Type, string), Member?> Known = new();
    static readonly MethodInfo Round = typeof(Num).GetMethod(nameof(Num.Round), [typeof(float)])!;

    readonly MemberInfo owner;
    readonly MemberInfo? part;

    /// <summary>Whether the engine declares it, and not a class of the game that happens to use the same name.</summary>
    public bool IsOfEngine => owner.DeclaringType!.Assembly == typeof(Member).Assembly;
    /// <summary>The class of its values.</summary>
    public Type Type { get; }
    /// <summary>For numbers, bools and enums.</summary>
    public Func<object, float>? Read { get; }
    public Action<object, float>? Write { get; }
    /// <summary>For all other types.</summary>
    public Func<object, object?>? Get { get; }
    public Action<object, object?>? Set { get; }

    /// <summary>The member of that name, or null when the class has no writable one.</summary>
    public static Member? Of(Type type, string name) => Known.GetOrAdd((type, name), static key => Find(key.Item1, key.Item2));

    static Member? Find(Type type, string name) => Look(type, name, out var part) is { } owner ? new(type, owner, part) : null;

    /// <summary>The class of a member's values, or null when there is none of that name.</summary>
    public static Type? TypeOf(Type type, string name) => Look(type, name, out var part) is { } owner ? KindOf(part ?? owner) : null;

    /// <summary>Whether such values can be read and written as numbers.</summary>
    public static bool IsNumber(Type type) =>
        (type.IsEnum ? Enum.GetUnderlyingType(type) : type) is var number
            && (number == typeof(float) || number == typeof(int) || number == typeof(byte) || number == typeof(bool));

    /// <summary>
    /// Splits at the first dot: "Color.A" gives the owner Color and the part A. The owner must be a
    /// struct, because the emitted code changes a local copy through its address. A second dot
    /// stays in the part's name, which then matches nothing, so "A.B.C" gives null.
    /// </summary>
    static MemberInfo? Look(Type type, string name, out MemberInfo? part)
    {
        part = null;
        int dot = name.IndexOf('.');
        if (dot < 0) return Look(type, name);
        if (Look(type, name[..dot]) is not { } owner || KindOf(owner) is not { IsValueType: true } kind) return null;
        part = Look(kind, name[(dot + 1)..]);
        return part == null ? null : owner;
    }

    /// <summary>
    /// A field must be public, writable and not static; a property needs a getter and a public
    /// instance setter, since both directions are compiled.
    /// </summary>
    static MemberInfo? Look(Type type, string name) =>
        type.GetField(name) is { IsInitOnly: false, IsStatic: false } field ? field
            : type.GetProperty(name) is { CanRead: true, SetMethod: { IsPublic: true, IsStatic: false } } property ? property : null;

    static Type KindOf(MemberInfo member) => member is FieldInfo field ? field.FieldType : ((PropertyInfo)member).PropertyType;

    Member(Type type, MemberInfo owner, MemberInfo? part)
    {
        (this.owner, this.part) = (owner, part);
        Type = KindOf(part ?? owner);
        var number = Type.IsEnum ? Enum.GetUnderlyingType(Type) : Type;
        if (IsNumber(Type))
        {
            Read = Make<Func<object, float>>(type, typeof(float), [typeof(object)], code =>
            {
                PutValue(code, type);
                if (number != typeof(float)) code.Emit(OpCodes.Conv_R4);
            });
            Write = Make<Action<object, float>>(type, typeof(void), [typeof(object), typeof(float)], code => TakeValue(code, type, () =>
            {
                code.Emit(OpCodes.Ldarg_1);
                // A bool becomes true above 0.5, so 0.6 stores true and 0.5 stores false. Int,
                // byte and enum members pass through Round instead.
                if (number == typeof(bool))
                {
                    code.Emit(OpCodes.Ldc_R4, 0.5f);
                    code.Emit(OpCodes.Cgt);
                }
                else if (number != typeof(float)) code.Emit(OpCodes.Call, Round);
            }));
            return;
        }
        Get = Make<Func<object, object?>>(type, typeof(object), [typeof(object)], code =>
        {
            PutValue(code, type);
            if (Type.IsValueType) code.Emit(OpCodes.Box, Type);
        });
        Set = Make<Action<object, object?>>(type, typeof(void), [typeof(object), typeof(object)], code => TakeValue(code, type, () =>
        {
            code.Emit(OpCodes.Ldarg_1);
            // Unboxes a struct or casts a class. A value of the wrong type throws, as does null
            // for a non-nullable struct, so Slot checks the value before it calls Set.
            code.Emit(OpCodes.Unbox_Any, Type);
        }));
    }

    /// <summary>
    /// The callback must leave exactly the result on the stack, or nothing for void, because Ret
    /// follows directly. The last DynamicMethod argument skips visibility checks, so non-public
    /// classes work too.
    /// </summary>
    static T Make<T>(Type type, Type result, Type[] arguments, Action<ILGenerator> write) where T : Delegate
    {
        var method = new DynamicMethod("", result, arguments, type.Module, true);
        var code = method.GetILGenerator();
        write(code);
        code.Emit(OpCodes.Ret);
        return method.CreateDelegate<T>();
    }

    void PutValue(ILGenerator code, Type type)
    {
        code.Emit(OpCodes.Ldarg_0);
        code.Emit(OpCodes.Castclass, type);
        Load(code, owner);
        if (part == null) return;
        // A struct's getter takes the address of its instance, so the loaded struct must first go
        // into a local.
        var whole = code.DeclareLocal(KindOf(owner));
        code.Emit(OpCodes.Stloc, whole);
        code.Emit(OpCodes.Ldloca, whole);
        Load(code, part);
    }

    // A part of a struct is written into a copy, and the copy is written back to its owner.
    void TakeValue(ILGenerator code, Type type, Action putNew)
    {
        code.Emit(OpCodes.Ldarg_0);
        code.Emit(OpCodes.Castclass, type);
        if (part == null)
        {
            putNew();
            Store(code, owner);
            return;
        }
        var whole = code.DeclareLocal(KindOf(owner));
        // The duplicate is used up by loading the struct, while the first reference waits at the
        // bottom of the stack for the final Store. For "Color.A", R, G and B keep their values
        // because the whole Color is read first.
        code.Emit(OpCodes.Dup);
        Load(code, owner);
        code.Emit(OpCodes.Stloc, whole);
        code.Emit(OpCodes.Ldloca, whole);
        putNew();
        Store(code, part);
        code.Emit(OpCodes.Ldloc, whole);
        Store(code, owner);
    }

    static void Load(ILGenerator code, MemberInfo member)
    {
        if (member is FieldInfo field) code.Emit(OpCodes.Ldfld, field);
        else Call(code, ((PropertyInfo)member).GetMethod!);
    }

    static void Store(ILGenerator code, MemberInfo member)
    {
        if (member is FieldInfo field) code.Emit(OpCodes.Stfld, field);
        else Call(code, ((PropertyInfo)member).SetMethod!);
    }

    /// <summary>
    /// A struct accessor gets an address and cannot be overridden, so Call fits; Callvirt reaches
    /// overrides in classes and throws on a null instance.
    /// </summary>
    static void Call(ILGenerator code, MethodInfo method) =>
        code.Emit(method.DeclaringType!.IsValueType ? OpCodes.Call : OpCodes.Callvirt, method);
}
