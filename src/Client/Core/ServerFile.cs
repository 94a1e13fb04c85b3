using Newtonsoft.Json;

namespace Everglow.Core;

/// <summary>The file beside the program that names the world which it was handed out for. Options go before it.</summary>
public sealed class ServerFile
{
    public const string Name = "server.json";

    [JsonProperty(Required = Required.Always)] public string Server = "";
    public string? Account;
    public string? Statues;
    public string? Events;
    public BuildEnvironment? Environment;
    public string? Key;
    [JsonProperty("secure")] public bool IsSecure;

    /// <summary>The file of that folder; null if there is none.</summary>
    public static ServerFile? Read(string folder)
    {
        string file = Path.Combine(folder, Name);
        if (!File.Exists(file)) return null;
        // A misspelt name would silently lead to another world.
        var strict = new JsonSerializerSettings { MissingMemberHandling = MissingMemberHandling.Error };
        try
        {
            return JsonConvert.DeserializeObject<ServerFile>(File.ReadAllText(file), strict)
                ?? throw new FormatException($"{Name} is empty");
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
        {
            throw new FormatException($"{Name} cannot be read. {error.Message}");
        }
    }
}
