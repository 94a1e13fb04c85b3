using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Everglow.PracticeServer;

/// <summary>Reads the files of the practice world into records, and reports unknown and missing members.</summary>
sealed class FileReader(string folder)
{
    // Shared, because building the contracts of all records is slow.
    static readonly RecordContracts contracts = new();

    public List<string> Faults { get; } = [];

    public T Read<T>(string file) where T : Entry
    {
        var serializer = JsonSerializer.Create(new()
        {
            MissingMemberHandling = MissingMemberHandling.Error, ContractResolver = contracts, DateParseHandling = DateParseHandling.None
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
            // Computed properties are not in the files; members that are not nullable are required, unless the record has a default.
            if (member is not PropertyInfo { CanWrite: true } held) property.Ignored = true;
            else if (member.DeclaringType!.GetConstructors().SelectMany(it => it.GetParameters())
                .FirstOrDefault(it => it.Name == member.Name)
                is { HasDefaultValue: true } usual)
                (property.DefaultValue, property.DefaultValueHandling) = (usual.DefaultValue, DefaultValueHandling.Populate);
            else if (new NullabilityInfoContext().Create(held).ReadState == NullabilityState.NotNull) property.Required = Required.Always;
            return property;
        }
    }
}
