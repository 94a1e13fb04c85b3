namespace Everglow.Core;

/// <summary>A form on its way to the web.</summary>
public sealed class WebComData
{
    public string URI = "";
    /// <summary>The fields in their order.</summary>
    public List<KeyValuePair<string, string>> Payload = [];

    public static List<KeyValuePair<string, string>> CreateForm(IEnumerable<KeyValuePair<string, string>> args) => [.. args];
}
