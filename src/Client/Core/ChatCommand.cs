namespace Everglow.Core;

/// <summary>
/// Marks a static method that runs a typed command. It takes nothing; or the first value of the line, and is not called without one;
/// or all words of the line, of which the first is the command itself.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ChatCommandAttribute(string name) : Attribute
{
    public string Name => name;
    /// <summary>The access level that a player needs.</summary>
    public int Access { get; init; }
    /// <summary>What players below it are told; nothing when it is empty.</summary>
    public string Refusal { get; init; } = "You can not use that command.";
    /// <summary>Whether the scripts of downloaded maps may run it, too.</summary>
    public bool ForArchives { get; init; }
}

/// <summary>A typed command that the server carries out: its name, then the words of the line from the second on.</summary>
public sealed class RequestCmd : Request
{
    public RequestCmd(string name, IEnumerable<string> words)
    {
        (Cmd, Params) = ("cmd", [name]);
        Params.AddRange(words.Skip(1));
    }
}
