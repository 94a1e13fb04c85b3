using System.Collections;
using System.Reflection;
using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Everglow.Core;

/// <summary>Marks an answer that is refused if any part of it is broken.</summary>
interface IWhole;

/// <summary>Marks a message that brings the player into the world.</summary>
interface ILeadsIn;

/// <summary>
/// Reads the records of a message. One of a list or table that makes no sense is logged and left out; the others are kept.
/// </summary>
/// <remarks>A single record, such as the player's own, only loses the broken member. A message's own members must make sense.</remarks>
sealed class RecordLists : DefaultContractResolver
{
    const int MostLeftOut = 1000;          // with more than this the whole message makes no sense

    /// <summary>How many lists and tables are being read, one inside the other.</summary>
    [ThreadStatic] static int open;

    /// <summary>How many faults were logged for the last message read on this thread.</summary>
    [field: ThreadStatic] public static int LeftOut { get; private set; }

    /// <summary>Called before each message.</summary>
    public static void Begin() => (LeftOut, open) = (0, 0);

    /// <summary>Goes on after a value that cannot be read.</summary>
    public static void Skip(object? sender, Newtonsoft.Json.Serialization.ErrorEventArgs failure)
    {
        if (failure.ErrorContext.Error is InvalidDataException || LeftOut >= MostLeftOut || failure.CurrentObject is null or IWhole
            || IsMessage(failure))
            return;
        // A member that no class knows is only skipped itself.
        bool isUnknown = failure.ErrorContext.Error.Message.StartsWith("Could not find member", StringComparison.Ordinal);
        // A flaw in the hero must not keep the player from signing in.
        bool isHero = failure.ErrorContext.Path.StartsWith("account.chars[", StringComparison.Ordinal);
        if (open > 0 && !isUnknown && !isHero && failure.CurrentObject is not ICollection) return;
        failure.ErrorContext.Handled = true;
        Tell("this makes no sense and is left out: " + failure.ErrorContext.Path);
    }

    /// <summary>Whether it went wrong in the message itself, not in another one that it carries.</summary>
    /// <remarks>
    /// Messages that bring the player into the world are used as far as they make sense, else the player would wait for ever.
    /// </remarks>
    static bool IsMessage(Newtonsoft.Json.Serialization.ErrorEventArgs failure) =>
        failure.CurrentObject is Response and not ILeadsIn && !failure.ErrorContext.Path.Contains('.');

    /// <summary>What a record only computes is no part of a message.</summary>
    /// <remarks>A member that may not be null keeps what the constructor has set, if the message lacks it.</remarks>
    protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
    {
        var property = base.CreateProperty(member, memberSerialization);
        if (member is PropertyInfo { CanWrite: false }) property.ShouldSerialize = static _ => false;
        else if (!property.PropertyType!.IsValueType && MayNotBeNull(member)) property.DefaultValueHandling = DefaultValueHandling.Ignore;
        return property;
    }

    static bool MayNotBeNull(MemberInfo member)
    {
        var context = new NullabilityInfoContext();
        return (member is FieldInfo field ? context.Create(field) : context.Create((PropertyInfo)member)).WriteState
            == NullabilityState.NotNull;
    }

    protected override JsonArrayContract CreateArrayContract(Type type)
    {
        var contract = base.CreateArrayContract(type);
        Watch(contract, contract.CollectionItemType);
        return contract;
    }

    protected override JsonDictionaryContract CreateDictionaryContract(Type type)
    {
        var contract = base.CreateDictionaryContract(type);
        Watch(contract, contract.DictionaryValueType);
        return contract;
    }

    static void Watch(JsonContract list, Type? kind)
    {
        list.OnDeserializingCallbacks.Add(static (_, _) => open++);
        list.OnDeserializedCallbacks.Add(static (_, _) => open--);
        if (kind is { IsValueType: false }) list.OnDeserializedCallbacks.Add(DropMissing);
    }

    static void DropMissing(object records, StreamingContext context)
    {
        int before = ((ICollection)records).Count;
        if (records is IDictionary table)
        {
            foreach (object key in table.Keys.Cast<object>().Where(key => table[key] == null).ToList()) table.Remove(key);
        }
        else if (records is IList list && list.Contains(null))
        {
            var all = list.Cast<object?>().Where(record => record != null).ToList();
            list.Clear();
            foreach (object? record in all) list.Add(record);
        }
        if (((ICollection)records).Count is var left && left < before)
            Tell($"{before - left} of {before} records are empty and are left out");
    }

    // The content of the record is not logged: it may be anything.
    static void Tell(string what)
    {
        LeftOut++;
        Complaints.Tell(what);
    }
}
