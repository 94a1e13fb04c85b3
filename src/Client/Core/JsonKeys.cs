using Newtonsoft.Json.Linq;

namespace Everglow.Core;

/// <summary>Reads values of documents that have no class of their own.</summary>
public static class JsonKeys
{
    /// <summary>A value that must be there.</summary>
    public static T Need<T>(this JObject record, string key) =>
        record[key] is { Type: not JTokenType.Null } value ? value.Value<T>()! : throw new FormatException($"\"{key}\" is missing");

    public static T Read<T>(this JToken record, string key, T otherwise) =>
        record[key] is { Type: not JTokenType.Null } value ? value.Value<T>()! : otherwise;
}
