using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>A record that keeps its original JSON, for messages that contain it unchanged.</summary>
abstract record Entry
{
    [JsonIgnore] public JObject Json { get; set; } = [];

    /// <summary>A copy that a message may change.</summary>
    public JObject Copy() => (JObject)Json.DeepClone();
}

sealed class EntryReader : JsonConverter
{
    // The serializer calls this converter again for the same object.
    [ThreadStatic] static bool reads;

    public override bool CanWrite => false;
    public override bool CanRead => !reads || (reads = false);
    public override bool CanConvert(Type type) => type.IsAssignableTo(typeof(Entry));

    public override object? ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer)
    {
        var json = (reader as JTokenReader)?.CurrentToken as JObject;
        if (json == null) json = JObject.Load(reader);
        else reader.Skip();
        reads = true;
        var entry = (Entry?)serializer.Deserialize(json.CreateReader(), type);
        if (entry != null) entry.Json = json;
        return entry;
    }

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => throw new NotSupportedException();
}
