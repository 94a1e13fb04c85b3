using Newtonsoft.Json;

namespace Everglow.Core;

/// <summary>A message to the game server: a command and its parameters in a fixed order.</summary>
public class Request
{
    /// <summary>The key that the server expects from its clients at sign-in; it comes from the configuration.</summary>
    [JsonIgnore] public static string SKEY { get; set; } = "";

    public string? Cmd;
    public List<string>? Params;

    public Request() { }
    public Request(string c) => Cmd = c;
    public Request(string c, List<string> p) => (Cmd, Params) = (c, [.. p]);

    /// <summary>A command with parameters, numbers as decimal text and truth as 1 or 0.</summary>
    protected Request(string c, params ReadOnlySpan<object?> parameters)
    {
        Cmd = c;
        Params = new(parameters.Length);
        foreach (object? parameter in parameters) Params.Add(Text(parameter));
    }

    internal bool IsSame(Request other) => Cmd == other.Cmd && (Params ?? []).SequenceEqual(other.Params ?? []);

    protected static string Text(object? value) => value switch
    {
        null => "",
        bool truth => truth ? "1" : "0",
        Enum number => Convert.ToInt64(number).ToString(),
        _ => value.ToString()!,
    };
}
