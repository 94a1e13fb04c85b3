using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Houses;

/// <summary>The furniture of one room.</summary>
sealed class HouseRoom
{
    static readonly JsonSerializerSettings SaveSettings = new()
    {
        DefaultValueHandling = DefaultValueHandling.Ignore,
        DateParseHandling = DateParseHandling.None,
    };
    static readonly JsonSerializer Stored = JsonSerializer.Create(SaveSettings);

    /// <summary>Records that make no sense here. They are stored again as they were.</summary>
    readonly List<JToken> others = [];

    public List<PlacedHouseItem> Items { get; } = [];

    /// <summary>Reads the rooms of a house by their cells; null if the text makes no sense.</summary>
    public static Dictionary<string, HouseRoom>? ReadAll(string? house)
    {
        if (string.IsNullOrWhiteSpace(house)) return [];
        try
        {
            var read = JsonConvert.DeserializeObject<Dictionary<string, JArray?>>(house, SaveSettings) ?? [];
            return read.ToDictionary(static room => room.Key, static room => new HouseRoom(room.Value ?? []));
        }
        catch (Exception error) when (error is JsonException or ArgumentException)
        {
            Log.Warning("the furniture of this house cannot be read: " + error.Message);
            return null;
        }
    }

    public HouseRoom() { }
    public HouseRoom(string text) : this(JsonConvert.DeserializeObject<JArray>(text, SaveSettings)!) { }

    HouseRoom(JArray records)
    {
        foreach (var record in records)
        {
            PlacedHouseItem? item = null;
            try { item = record.ToObject<PlacedHouseItem>(Stored); }
            catch (Exception error) when (error is JsonException or ArgumentException or FormatException or OverflowException)
            {
                Log.Warning("a piece of furniture cannot be read: " + error.Message);
            }
            if (item == null || !float.IsFinite(item.x + item.y + item.scaleX + item.scaleY))
            {
                others.Add(record);
                continue;
            }
            item.Limit();
            Items.Add(item);
        }
    }

    public string Write()
    {
        var records = Items.Select(static item => (JToken)JObject.FromObject(item, Stored));
        return new JArray(records.Concat(others)).ToString(Formatting.None);
    }
}
