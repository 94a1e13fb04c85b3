using System.Collections;
using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Everglow.Core;

/// <summary>An answer that counts only as a whole.</summary>
interface IWhole;

/// <summary>A message that leads into the world.</summary>
interface ILeadsIn;

/// <summary>Reads the records of a message. One of a list or table that makes no sense is told and left out; the others count.</summary>
/// <remarks>A record that stands alone, such as the player's own, lacks only the member in question. A message's own members must make sense.</remarks>
sealed class RecordLists : DefaultContractResolver
{
    const int MostLeftOut = 1000;          // beyond that the whole message makes no sense

    /// <summary>How many lists and tables are being read, one within the other.</summary>
    [ThreadStatic] static int open;

    /// <summary>How often the last message read on this thread was told to lack something.</summary>
    [field: ThreadStatic] public static int LeftOut { get; private set; }

    /// <summary>Called before each message.</summary>
    public static void Begin() => (LeftOut, open) = (0, 0);

    /// <summary>Goes on behind what cannot be read.</summary>
    public static void Skip(object? sender, Newtonsoft.Json.Serialization.ErrorEventArgs failure)
    {
        if (failure.ErrorContext.Error is InvalidDataException || LeftOut >= MostLeftOut || failure.CurrentObject is null or IWhole || IsMessage(failure)) return;
        // A member that no class knows costs nothing but itself.
        bool isUnknown = failure.ErrorContext.Error.Message.StartsWith("Could not find member", StringComparison.Ordinal);
        // Nobody is refused for a flaw in the hero who is about to play.
        bool isHero = failure.ErrorContext.Path.StartsWith("account.chars[", StringComparison.Ordinal);
        if (open > 0 && !isUnknown && !isHero && failure.CurrentObject is not ICollection) return;
        failure.ErrorContext.Handled = true;
        Tell("this makes no sense and is left out: " + failure.ErrorContext.Path);
    }

    /// <summary>Whether it went wrong in the message itself, not in another one that it carries.</summary>
    /// <remarks>Without the messages that lead into the world the player would wait in vain: they count as far as they make sense.</remarks>
    static bool IsMessage(Newtonsoft.Json.Serialization.ErrorEventArgs failure) =>
        failure.CurrentObject is Response and not ILeadsIn && !failure.ErrorContext.Path.Contains('.');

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
        if (((ICollection)records).Count is var left && left < before) Tell($"{before - left} of {before} records are empty and are left out");
    }

    // What the record held is not told: it may be anything.
    static void Tell(string what)
    {
        LeftOut++;
        Complaints.Tell(what);
    }
}
