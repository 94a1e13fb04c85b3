using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Story;

/// <summary>An entry of a dialog's panel. Those of unknown types show nothing.</summary>
[JsonConverter(typeof(ApopElementConverter))]
public class ApopElementData
{
    public int ID;
    public string? type;
    /// <summary>What the player must meet to see or to use it.</summary>
    public List<RequirementData>? requirements;

    Requirements? needs;

    public virtual bool IsAvailable(int npcID) => (needs ??= Requirements.CreateRequirements(requirements)).hasRequirements();
}

/// <summary>Something that the NPC says.</summary>
public sealed class ApopBubbleData : ApopElementData
{
    public string? text;
    public string? color;
    public string? changeBoxColor;
    public string? nameplateTextColor;
    public string? nameplateBoxColor;
    public bool hideLead;
    public bool borderless;
    public bool addNameplate;
    public string? changeNameplate;
    public string? changeSubtitle;
    public bool compactMode;
}

/// <summary>The name of a panel beside the main one.</summary>
public sealed class ApopHeaderData : ApopElementData
{
    public string? text;
    public string? subtitle;
    public bool canCloseHeader;
    public bool canCloseApop;
}

public sealed class ApopImageData : ApopElementData
{
    public string? link;
    public float scale;
}

/// <summary>Makes each entry by its "type".</summary>
public sealed class ApopElementConverter : JsonConverter
{
    public override bool CanConvert(Type objectType) => objectType == typeof(ApopElementData);

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        var json = JObject.Load(reader);
        ApopElementData made = (string?)json["type"] switch
        {
            "Button" => new ApopButtonData(), "Bubble" => new ApopBubbleData(), "Header" => new ApopHeaderData(),
            "Image" => new ApopImageData(), _ => new(),
        };
        using var fields = json.CreateReader();
        serializer.Populate(fields, made);
        return made;
    }

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) =>
        throw new InvalidOperationException("Use default serialization.");
}
