using System.Globalization;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Everglow.PracticeServer;

/// <summary>Reads the files of the practice world into records, and tells every member that is unknown or missing.</summary>
sealed class FileReader(string folder)
{
    // Kept, because it is slow to learn what all the records look like.
    static readonly RecordContracts contracts = new();

    public List<string> Faults { get; } = [];

    public T Read<T>(string file) where T : Entry
    {
        var serializer = JsonSerializer.Create(new()
        {
            MissingMemberHandling = MissingMemberHandling.Error, ContractResolver = contracts, DateParseHandling = DateParseHandling.None,
            Culture = CultureInfo.InvariantCulture
        });
        serializer.Error += (_, fault) =>
        {
            if (fault.CurrentObject == fault.ErrorContext.OriginalObject) Faults.Add($"{file}.json, {fault.ErrorContext.Error.Message}");
            fault.ErrorContext.Handled = true;
        };
        using var text = new JsonTextReader(new StreamReader(Path.Combine(folder, file + ".json")));
        return serializer.Deserialize<T>(text)!;
    }

    sealed class RecordContracts : DefaultContractResolver
    {
        protected override JsonConverter? ResolveContractConverter(Type type) =>
            type.IsAssignableTo(typeof(Entry)) ? new EntryReader() : base.ResolveContractConverter(type);

        protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization serialization)
        {
            var property = base.CreateProperty(member, serialization);
            // What a record works out by itself stands in no file; what it holds without a question mark must be there.
            if (member is not PropertyInfo { CanWrite: true } held) property.Ignored = true;
            else if (new NullabilityInfoContext().Create(held).ReadState == NullabilityState.NotNull) property.Required = Required.Always;
            return property;
        }
    }
}
