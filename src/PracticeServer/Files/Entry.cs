using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>Part of a file that keeps its own JSON, for what clients are told as it stands there.</summary>
abstract record Entry
{
    [JsonIgnore] public JObject Json { get; set; } = [];

    /// <summary>A copy that a message may change.</summary>
    public JObject Copy() => (JObject)Json.DeepClone();
}

sealed class EntryReader : JsonConverter
{
    // The serializer asks here again for the very object that is being read.
    [ThreadStatic] static bool reads;

    public override bool CanWrite => false;
    public override bool CanRead => !reads || (reads = false);
    public override bool CanConvert(Type type) => type.IsAssignableTo(typeof(Entry));

    public override object? ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer)
    {
        var json = (reader as JTokenReader)?.CurrentToken as JObject;
        if (json is null) json = JObject.Load(reader);
        else reader.Skip();
        reads = true;
        var entry = (Entry?)serializer.Deserialize(json.CreateReader(), type);
        if (entry is not null) entry.Json = json;
        return entry;
    }

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => throw new NotSupportedException();
}
