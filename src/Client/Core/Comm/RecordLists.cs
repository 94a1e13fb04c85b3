using System.Collections;
using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Everglow.Core.Comm;

/// <summary>Reads lists and tables of records. One that makes no sense is told and left out; the others count.</summary>
sealed class RecordLists : DefaultContractResolver
{
    const int MostTold = 10;

    /// <summary>How often the last message read on this thread was told to lack something.</summary>
    [field: ThreadStatic] public static int LeftOut { get; private set; }

    /// <summary>Called before each message.</summary>
    public static void Begin() => LeftOut = 0;

    /// <summary>Goes on behind a record that cannot be read. Outside lists and tables nothing is forgiven.</summary>
    public static void Skip(object? sender, Newtonsoft.Json.Serialization.ErrorEventArgs failure)
    {
        if (failure.CurrentObject is not ICollection || failure.ErrorContext.Error is InvalidDataException) return;
        failure.ErrorContext.Handled = true;
        Tell(failure.ErrorContext.Path + " makes no sense");
    }

    protected override JsonArrayContract CreateArrayContract(Type type)
    {
        var contract = base.CreateArrayContract(type);
        if (contract.CollectionItemType is { IsValueType: false }) contract.OnDeserializedCallbacks.Add(DropMissing);
        return contract;
    }

    protected override JsonDictionaryContract CreateDictionaryContract(Type type)
    {
        var contract = base.CreateDictionaryContract(type);
        if (contract.DictionaryValueType is { IsValueType: false }) contract.OnDeserializedCallbacks.Add(DropMissing);
        return contract;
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
        if (((ICollection)records).Count is var left && left < before) Tell($"{before - left} of {before} records are empty");
    }

    // What the record held is not told: it may be anything.
    static void Tell(string what)
    {
        if (++LeftOut <= MostTold) Log.Error($"{(what.Length > 200 ? what[..200] + "…" : what)}, and is left out");
        else if (LeftOut == MostTold + 1) Log.Error("more records of this message make no sense");
    }
}
