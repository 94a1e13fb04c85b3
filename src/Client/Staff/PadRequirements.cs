using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Staff;

/// <summary>The requirements of a pad. What this client does not know of them stays as the server has sent it.</summary>
public sealed class PadRequirements
{
    readonly string? stored;
    readonly string[] original;

    public PadRequirements(string? stored)
    {
        this.stored = stored;
        try { All = Read(stored); }
        catch (Exception error) when (error is JsonException or InvalidCastException)
        {
            Log.Warning($"the requirements of a pad cannot be read, and stay as they are: {error.Message}");
            (IsReadable, All) = (false, []);
        }
        original = RequirementSignature();
    }

    /// <param name="now">What staff have made of them.</param>
    public PadRequirements(string? stored, string? now) : this(stored)
    {
        if (IsReadable) All = Read(now);
    }

    static List<JObject> Read(string? text)
    {
        using var reader = new JsonTextReader(new StringReader(string.IsNullOrEmpty(text) ? "[]" : text))
            { DateParseHandling = DateParseHandling.None };
        return [.. JArray.Load(reader).Cast<JObject>()];
    }

    public List<JObject> All { get; }

    /// <summary>Whether they can be changed.</summary>
    public bool IsReadable { get; } = true;

    public bool HaveChanged => !RequirementSignature().SequenceEqual(original);

    /// <summary>What the server is to store.</summary>
    public string? SerializeRequirements() => !HaveChanged ? stored : All.Count == 0 ? null : new JArray(All).ToString(Formatting.None);

    public bool IsRequirementUnchanged(JObject one) => original.Contains(RequirementLine(one));

    /// <summary>Neither their order nor that of their members counts.</summary>
    string[] RequirementSignature() => [.. All.Select(RequirementLine).Order(StringComparer.Ordinal)];

    static string RequirementLine(JObject one) =>
        new JObject(one.Properties().OrderBy(static member => member.Name, StringComparer.Ordinal)).ToString(Formatting.None);
}
