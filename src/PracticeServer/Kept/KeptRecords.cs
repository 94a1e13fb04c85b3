using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Everglow.PracticeServer;

/// <summary>Writes and reads records of which only the marked properties stay, such as <see cref="Hero"/>.</summary>
static class KeptRecords
{
    /// <summary>Far deeper than anything that is kept, and still no danger for what copies or compares it.</summary>
    const int Deepest = 1024;

    // Shared, because building the contracts is slow.
    static readonly KeptContracts contracts = new();

    /// <param name="leftOut">Hears of what cannot be read; the rest of the record is read all the same.</param>
    public static JsonSerializer Serializer(Action<string>? leftOut = null)
    {
        var serializer = JsonSerializer.Create(new()
        {
            ContractResolver = contracts, NullValueHandling = NullValueHandling.Ignore, DateParseHandling = DateParseHandling.None,
            MaxDepth = Deepest
        });
        if (leftOut == null) return serializer;
        serializer.Error += (_, fault) =>
        {
            if (fault.CurrentObject == fault.ErrorContext.OriginalObject) leftOut(fault.ErrorContext.Error.Message);
            fault.ErrorContext.Handled = true;
        };
        return serializer;
    }

    public static string Write(object record)
    {
        using var text = new StringWriter();
        Serializer().Serialize(text, record);
        return text.ToString();
    }

    /// <summary>Fills a new record with what was stored of it.</summary>
    public static void Read(string text, object record, Action<string> leftOut)
    {
        using var reader = new StringReader(text);
        Serializer(leftOut).Populate(reader, record);
    }

    sealed class KeptContracts : DefaultContractResolver
    {
        protected override IList<JsonProperty> CreateProperties(Type type, MemberSerialization serialization)
        {
            var all = base.CreateProperties(type, serialization);
            var kept = all.Where(it => it.AttributeProvider!.GetAttributes(typeof(KeptAttribute), true).Count > 0).ToList();
            // Records without any mark stay as a whole, but for what they compute.
            return kept.Count > 0 ? kept : [.. all.Where(it => it.Writable)];
        }
    }
}
